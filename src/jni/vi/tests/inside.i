// What the Java tests of surfaces and layers cannot see through the package; see inside.h.

%module(jniclassname="QEJNI") QEInsideModule
%include "frame.swg"
%include "vi/shared.swg"
%import "vi/vi.i"

%{
#include "jni/vi/tests/inside.h"
%}

namespace Qenx {

class Inside {
public:
    static void watchEnd(const VILayer& layer);
    static int getEndsOnUiThread();
    static int getEndsElsewhere();
    static void hold(const VILayer& layer);
    static void letGoOnAnotherThread();
    static void trustTheDriver();
    static int getDamage(jobject surface);
    static void clearRows(int first, int count, unsigned int argb);
    static std::vector<int> getConfiguration(const VISurface& surface);
    static Vector2f getRootScreenSize(const VISurface& surface);
    static long long getLastVsync();
    static bool isTouchSignalled(const VISurface& surface);
};

} // namespace Qenx
