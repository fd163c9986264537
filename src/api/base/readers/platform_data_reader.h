#pragma once

// What the readers of assets and of files share: a known length, a position, and the Java object that the
// source belongs to. Closing the reader closes that object.

#include "api/base/readers/data_reader.h"
#include "core/runtime/java_reference.h"

#include <jni.h>

namespace Qenx {

class PlatformDataReader : public DataReader {
public:
    long long getSize() final { return length; }
    int read(unsigned size, void* buffer) final;
    void seek(long long newPosition) final;

protected:
    // These throw when they fail. `size` is above 0 and reaches no further than the end.
    virtual int readSource(int size, void* buffer) = 0;
    virtual void seekSource(long long newPosition) = 0;

    // Closes the last source, and stands at the start of an empty one.
    void restart();
    void closeJavaSource();

    // Null, and no exception pending, when the object's class has no such field.
    [[nodiscard]] static jfieldID findField(JNIEnv* env, jobject object, const char* name, const char* type);

    Mirath::Runtime::JavaGlobalRef<> javaSource;
    long long length = 0;

private:
    long long position = 0;
};

} // namespace Qenx
