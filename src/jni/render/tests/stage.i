// The classes of stage.h for the Java tests. It uses the render package as the other packages do.

%module(jniclassname="QEJNI") QEStageModule
%include "frame.swg"
%import "render/render.i"

%pragma(java) jniclassimports="import com.corvane.android.sdk.zel.base.*; import com.corvane.android.sdk.zel.render.*;"
%typemap(javaimports) SWIGTYPE "import com.corvane.android.sdk.zel.base.*; import com.corvane.android.sdk.zel.render.*;"

%{
#include "jni/render/tests/stage.h"
%}

namespace Qenx {

class Stage {
public:
    Stage(int width, int height, QERenderDataProvider* provider);
    void addCamera(const Camera& camera);
    void add(const Geometry& geometry, const Material& material);
    void removeAll();
    void setRenderer(const Texture2DAttachmentProperty& texture, RenderInterface* renderer);
    void restartRender();
    std::vector<int> draw();
    void expect(const std::vector<int>& picture, int tolerance);
    std::vector<int> drawAndListUploads();
};

class RenderThread {
public:
    RenderThread(const Camera& camera, const Geometry& geometry, const Material& material,
                 const Texture2DAttachmentProperty& texture);
    void setRenderer(RenderInterface* renderer);
    int getFrameCount() const;
};

class Watcher {
public:
    Watcher(const Property& property);
    int takeCount();
};

class Log {
public:
    Log();
    int countLinesWith(const std::string& text) const;
};

class Engine {
public:
    static Property makeProperty(const std::string& kind);
    static Geometry makeForeignGeometry();
    static void makeReadOnly(const Property& bitmapTexture);
    static Vector4f getVisiblePart(const Property& videoTexture);
    static bool isFontLoaded(const std::string& name);
    static std::string getTextureFolder();
    static void clear(int color);
    static int getBoundVideoTexture();
    static long long getAllocationCount();
    static void askForFrame(RenderInterface& renderer, SurfaceRenderer& updater);
};

} // namespace Qenx
