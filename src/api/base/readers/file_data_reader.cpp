/*
 * Reads a file through the descriptor number inside a Java object. Init keeps the source, calls
 * its getFD, finds the field that holds the number and measures the file by seeking to its end.
 * Later reads and seeks fetch the number from Java again. The file is closed only through the Java
 * source, not by its number.
 */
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
    // Comes after the null check, so a null argument leaves the current source open.
    restart();
    const UpcallScope upcall;
    javaSource = JavaGlobalRef<>::create(upcall.getEnv(), source);
    findDescriptor(upcall.getEnv());
    // Without a descriptor the number is -1, lseek fails, and the exception below covers that case
    // too.
    const off_t end = lseek(getDescriptor(), 0, SEEK_END); // a pipe has none
    if (end < 0 || lseek(getDescriptor(), 0, SEEK_SET) != 0)
        throw DataReaderFailure("Can't open asset");
    length = end;
}

void FileDataReader::findDescriptor(JNIEnv* env) {
    const jobject source = javaSource.get();
    const jmethodID getFD = JavaWrapper::getMethodID(env, source, "getFD", "()Ljava/io/FileDescriptor;");
    const JavaLocalRef<> object(getFD != nullptr ? env->CallObjectMethod(source, getFD) : nullptr);
    // Has to come before the next JNI lookups, which must not run with an exception pending. It
    // also reports a missing getFD if that left an exception.
    JavaWrapper::throwIfJavaExceptionPending(env);
    if (!object)
        return;
    descriptor = JavaGlobalRef<>::create(env, object.get());
    // The field's name on Android, or else in OpenJDK.
    number = findField(env, object.get(), "descriptor", "I");
    if (number == nullptr)
        number = findField(env, object.get(), "fd", "I");
}

int FileDataReader::getDescriptor() const {
    if (!descriptor || number == nullptr)
        return -1;
    return UpcallScope().getEnv()->GetIntField(descriptor.get(), number);
}

void FileDataReader::close() {
    descriptor = {};
    closeJavaSource();
}

int FileDataReader::readSource(int size, void* buffer) {
    const int file = getDescriptor();
    // Repeats the read when a signal interrupts it before any data has arrived.
    const auto count = TEMP_FAILURE_RETRY(::read(file, buffer, size));
    if (count < 0) {
        // Fetched before the strings are built, since allocating memory may change errno.
        const char* const reason = std::strerror(errno);
        throw DataReaderFailure(std::string("File reading error: ") + reason);
    }
    return static_cast<int>(count);
}

void FileDataReader::seekSource(long long newPosition) {
    if (lseek(getDescriptor(), newPosition, SEEK_SET) < 0)
        throw DataReaderFailure("File seek error");
}

} // namespace Qenx
