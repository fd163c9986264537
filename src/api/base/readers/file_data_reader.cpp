#include "api/base/readers/file_data_reader.h"

#include "api/base/upcall_scope.h"

#include <cerrno>
#include <cstring>
#include <unistd.h>

namespace Qenx {

using namespace Mirath::Runtime;

void FileDataReader::init(jobject source) {
    if (source == nullptr)
        throw DataReaderFailure("Parameter is NULL");
    restart();
    const UpcallScope upcall;
    javaSource = JavaGlobalRef<>::create(upcall.getEnv(), source);
    descriptor = getDescriptor(upcall.getEnv(), source);
    const off_t end = lseek(descriptor, 0, SEEK_END); // a pipe has none
    if (end < 0 || lseek(descriptor, 0, SEEK_SET) != 0)
        throw DataReaderFailure("Can't open asset");
    length = end;
}

int FileDataReader::getDescriptor(JNIEnv* env, jobject source) {
    const jmethodID getFD = JavaWrapper::getMethodID(env, source, "getFD", "()Ljava/io/FileDescriptor;");
    const JavaLocalRef<> object(getFD != nullptr ? env->CallObjectMethod(source, getFD) : nullptr);
    JavaWrapper::throwIfJavaExceptionPending(env);
    if (!object)
        return -1;
    // The field's name on Android, and in OpenJDK.
    for (const char* const name : {"descriptor", "fd"})
        if (const jfieldID field = findField(env, object.get(), name, "I"))
            return env->GetIntField(object.get(), field);
    return -1;
}

void FileDataReader::close() {
    descriptor = -1;
    closeJavaSource();
}

int FileDataReader::readSource(int size, void* buffer) {
    const auto count = TEMP_FAILURE_RETRY(::read(descriptor, buffer, size));
    if (count < 0) {
        const char* const reason = std::strerror(errno);
        throw DataReaderFailure(std::string("File reading error: ") + reason);
    }
    return static_cast<int>(count);
}

void FileDataReader::seekSource(long long newPosition) {
    if (lseek(descriptor, newPosition, SEEK_SET) < 0)
        throw DataReaderFailure("File seek error");
}

} // namespace Qenx
