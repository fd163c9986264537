%module(directors="1", jniclassname="QEJNI") QEMeasuredModule
%include "frame.swg"

%{
#include "benchmark/binding/measured.h"
%}

%feature("director") Qenx::Curve;

namespace Qenx {

class Dial {
public:
    Dial();
    void setValue(float value);
};

class Curve {
public:
    Curve();
    virtual ~Curve();
    virtual float getValue(float time) = 0;
};

} // namespace Qenx
