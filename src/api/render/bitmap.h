#pragma once

// How a Java bitmap becomes a graphic buffer of the engine: the way of every bitmap argument. On the thread
// of the export.

#include "api/render/handles.h"
#include "core/system/non_copyable.h"

#include <jni.h>

namespace Qenx {

namespace JavaWrapper {

// Fills an empty handle and leaves any other as it is. With `recycle` the bitmap is recycled when the buffer
// goes; one with compressed blocks never is.
void getGraphicBuffer(Handle& handle, jobject bitmap, bool recycle);

} // namespace JavaWrapper

// A bitmap on its way into an operation that may still refuse it. Unless it is accepted, it is not recycled:
// the caller may want to try it elsewhere.
class BitmapArgument : private Mirath::System::NonCopyable {
public:
    BitmapArgument(jobject bitmap, bool recycle) { JavaWrapper::getGraphicBuffer(handle, bitmap, recycle); }
    ~BitmapArgument();

    [[nodiscard]] const SmartPtr<EngineModel::GraphicBuffer>& get() const {
        return handle.getGraphicBuffer();
    }
    void accept() noexcept { accepted = true; }

private:
    Handle handle;
    bool accepted = false;
};

} // namespace Qenx
