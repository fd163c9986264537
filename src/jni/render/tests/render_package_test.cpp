// The tests themselves are written in Java, as the package's users write.

#include "core/runtime/java_machine.h"
#include "core/runtime/thread.h"
#include "scene_model/engine_model_manager.h"
#include "scene_model/textures/skyline_bin_packer.h"
#include "testing/gl_library.h"
#include "testing/java_vm.h"

#include <gtest/gtest.h>

namespace {

using namespace Mirath;
using EngineModel::RectanglePackerFactory;

// What a context would have done.
class RenderPackage : public testing::Test {
protected:
    // GoogleTest makes a new fixture for each test, so this setup is repeated every time. The
    // members below are complete before this body runs, which is why the VM can already give its
    // application context.
    RenderPackage() {
        Runtime::JavaMachine::setApplicationContext(java.applicationContext());
        // The qualified name picks the base that manages packer factories. The factory is
        // registered under the current thread's key, and GoogleTest runs the test body on the
        // thread that made the fixture.
        EngineModel::EngineModelManager::getInstance().Runtime::Manager<RectanglePackerFactory>::set(
            System::SmartPtr<RectanglePackerFactory>(new EngineModel::SkylineBinPackerFactory),
            Runtime::Thread::getCurrentThreadKey());
    }
    // The body of a destructor runs before the members go, so the engine is taken down while the
    // VM and the recording library still exist.
    ~RenderPackage() override { EngineModel::EngineModelManager::destroy(); }

    // Declared first, so it is there before the VM starts and outlives it.
    const zel_testing::RecordingLibrary recording;
    const zel_testing::JavaVm java;
};

// A suite is only another name for the fixture. It has to be declared before its first test,
// because TEST_F derives from the class with that name.
#define JAVA_SUITE(CLASS) using CLASS = RenderPackage
// Both names are also passed on as text: JAVA_TEST(Fonts, mayHaveAnyName) runs the method
// mayHaveAnyName of Fonts. A test renamed on one side only is no longer found.
#define JAVA_TEST(CLASS, METHOD)                                                                             \
    TEST_F(CLASS, METHOD) {                                                                                  \
        java.runWhole(#CLASS, #METHOD);                                                                      \
    }

JAVA_SUITE(Values);
JAVA_TEST(Values, ofOneValueReachTheEngine)
JAVA_TEST(Values, ofArraysReachTheEngine)
JAVA_TEST(Values, ofStatesReachTheEngine)
JAVA_TEST(Values, ofShadersAndTexturesReachTheEngine)
JAVA_TEST(Values, ofKindsThatJavaCannotMakeGetTheNearestClass)
JAVA_TEST(Values, ofCamerasAndTargetsReachTheEngine)
JAVA_TEST(Values, stayInTheirMaterial)
JAVA_TEST(Values, arriveInTheShaderInOrder)
JAVA_TEST(Values, areSetWithoutAllocating)

JAVA_SUITE(Meshes);
JAVA_TEST(Meshes, lookTheSameFromSeparateAndFromCompositeBuffers)
JAVA_TEST(Meshes, followPartialChangesAndResizes)
JAVA_TEST(Meshes, followTheirRenderStates)
JAVA_TEST(Meshes, withAWrongCodeAreLeftOutAlone)

JAVA_SUITE(Textures);
JAVA_TEST(Textures, showABitmapAndItsPatches)
JAVA_TEST(Textures, showTheRectanglesOfAnAtlas)
JAVA_TEST(Textures, showEachFaceOfACube)
JAVA_TEST(Textures, showWhatIsWrittenIntoSharedMemory)
JAVA_TEST(Textures, showWhatAnotherCameraDrew)
JAVA_TEST(Textures, showACompressedFileFromEachSource)
JAVA_TEST(Textures, recycleNoBitmapThatTheyRefuse)

JAVA_SUITE(Fonts);
JAVA_TEST(Fonts, areFoundAfterEachLoader)
JAVA_TEST(Fonts, mayHaveAnyName)

JAVA_SUITE(Refusals);
JAVA_TEST(Refusals, ofPropertiesChangeNothing)
JAVA_TEST(Refusals, ofBuffersChangeNothing)
JAVA_TEST(Refusals, ofMaterialsTexturesAndCamerasChangeNothing)

JAVA_SUITE(Callbacks);
JAVA_TEST(Callbacks, supplyTheShadersThatAreNotBuiltIn)
JAVA_TEST(Callbacks, keepProgramsForTheNextRenderer)
JAVA_TEST(Callbacks, whoseStoreFailsStillGetTheirPicture)
JAVA_TEST(Callbacks, drawWithOpenGl)
JAVA_TEST(Callbacks, liveAsLongAsTheirVideoTexture)
JAVA_TEST(Callbacks, areCalledWithoutAllocating)

JAVA_SUITE(CallbackThreads);
JAVA_TEST(CallbackThreads, areReplacedAndDeletedWhileTheyAreDrawn)

} // namespace
