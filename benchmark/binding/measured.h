#pragma once

// The least that a setter and a timing function can be, so that only the crossing is measured. measured.i
// shows them to Java.

#include "api/base/base.h"

namespace Qenx {

class Dial : public Handle {
public:
    Dial() : Handle(new DialBody) {}

    void setValue(float value) { *static_cast<float*>(get()) = value; }

private:
    struct DialBody : Body {
        DialBody() : Body(deleteAs<DialBody>, &value) {}

        float value = 0;
    };
};

class Curve : public Base {
public:
    virtual float getValue(float time) = 0;
};

} // namespace Qenx
