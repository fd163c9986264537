// Scene files: the importer, where it gets its files, and who hears what they hold.

%{
#include "api/vi/scenes/scene_importer.h"
#include "api/vi/scenes/scene_parser_listener.h"
#include "api/vi/scenes/scene_resource_provider.h"
#include "jni/vi/camera_info.h"
%}

%rename(QESceneResourceProviderBase) Qenx::SceneResourceProvider;
%feature("director") Qenx::SceneResourceProvider;
%feature("director") Qenx::SceneParserListenerBase;

namespace Qenx { struct CameraInfo; }
OBJECT(Qenx::CameraInfo, jobject, QESceneNode.QECameraInfo,
       "Lcom/corvane/android/sdk/zel/vi/QESceneNode$QECameraInfo;", readCameraInfo, createCameraInfo)

// A number that is the constant of an enum in Java.
%define ORDINAL(PARAMETER, JAVA)
%typemap(jstype) int PARAMETER "JAVA"
%typemap(javain) int PARAMETER "$javainput.ordinal()"
%typemap(javadirectorin) int PARAMETER "JAVA.values()[$jniinput]"
%typemap(directorin, descriptor="Lcom/corvane/android/sdk/zel/vi/JAVA;") int PARAMETER "$input = $1;"
%enddef
ORDINAL(textureKind, QESceneMaterialTextureTypes)
ORDINAL(colorKind, QESceneMaterialColorTypes)

// The provider keeps its last reader: the address is used only after the upcall has ended.
%warnfilter(473) getStream;
%typemap(javadirectorout) Qenx::DataReader * "QEProxy.getCPtr(jself.keep(\"result\", $javacall))"
%typemap(javaout) Qenx::DataReader * {
    return findRegistered($jnicall, QEDataReaderBase.class);
  }

%typemap(javaconstruct) Qenx::SceneImporter {
    this($imcall, true);
    keep("provider", provider);
    keep("listener", listener);
  }

namespace Qenx {

/** Opens the files of a QESceneImporter, on the thread that loads. Override without calling super. */
class SceneResourceProvider {
public:
    /** For subclasses. */
    SceneResourceProvider();
    virtual ~SceneResourceProvider();
    /** A reader at the start of this file, or null. It is kept until the next one, and closed when the load ends. */
    virtual DataReader* getStream(const std::string& name) = 0;
    /** No importer calls it: listeners hear the names of textures. */
    virtual jobject getTexture(const std::string& name) = 0;
};

/** The type that the engine calls, with native addresses. Extend {@link QESceneParserListener} instead. */
class SceneParserListenerBase {
public:
    /** For subclasses. */
    SceneParserListenerBase();
    virtual ~SceneParserListenerBase();
    /** A camera, placed in the world. */
    virtual void onCamera(const CameraInfo& camera) = 0;
    /** A node or a mesh begins, placed within its parent. False passes over its contents and its end. */
    virtual bool onNodeStart(const std::string& name, const Matrix4f& localTransform) = 0;
    /** The innermost node that was taken ends. */
    virtual void onNodeEnd() = 0;
    /** The material of the current mesh begins. False passes over its textures, its colours and its end. */
    virtual bool onMaterialStart(const std::string& name) = 0;
    /** The name of one of the material's textures. */
    virtual void onTexture(int textureKind, const std::string& name) = 0;
    /** One of the material's colours, as 0xAARRGGBB. */
    virtual void onColor(int colorKind, unsigned int color) = 0;
    /** The material ends. */
    virtual void onMaterialEnd() = 0;
    /** @hidden The receiver owns the bone at this address. */
    virtual void onSkeleton(Bone* address) = 0;
    /** @hidden The receiver owns the geometry at this address. */
    virtual void onGeometry(Geometry* address) = 0;
    /** @hidden The receiver owns the clip at this address. */
    virtual void onSkeletalAnimation(AnimationClip* address) = 0;
    /** @hidden The receiver owns the geometry at this address. */
    virtual void onPoseTarget(const std::string& name, Geometry* address) = 0;
    /** @hidden The receiver owns the clip at this address. */
    virtual void onPoseAnimation(const std::string& targetName, AnimationClip* address) = 0;
};

/** Reads binary scene files and tells a listener what they hold. It makes no layer itself. */
class SceneImporter {
public:
    /** Keeps both; either may be null. Neither may serve two threads at a time. */
    SceneImporter(SceneResourceProvider* provider, SceneParserListenerBase* listener);
    ~SceneImporter();
    /**
     * Reads a file, with all call-backs on this thread; what one of them throws ends the load. With a listener, a
     * missing or damaged file raises nothing and is only logged. Without one, a file that is missing or is no scene
     * file throws.
     */
    void load(const std::string& fileName);
};

} // namespace Qenx
