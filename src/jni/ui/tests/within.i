// What the Java tests of widgets cannot see or cause through the package; see within.h.

%module(jniclassname="QEJNI") QEWithinModule
%include "frame.swg"
%include "vi/shared.swg"
%import "ui/ui.i"

%{
#include "jni/ui/tests/within.h"
%}

namespace Qenx {

class Within {
public:
    static void setFocusable(const Widget& widget);
    static void invalidateArea(const Widget& widget);
    static int getLayersCount(const Widget& widget);
    static void addKeyProbe(const Widget& widget);
    static std::string getProbedKey();
    static void watchEnd(const Widget& widget);
    static int getEndsOnUiThread();
    static int getEndsElsewhere();
};

} // namespace Qenx
