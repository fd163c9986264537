/*
 * Logs an image failure as fatal at the moment the exception is constructed, whether or not it is
 * caught later, and turns kind numbers into names.
 */
#include "core/system/image_exception.h"

#include "core/logging/logging.h"

namespace Mirath::Image {

Exception::Exception(unsigned kind, const std::string& additionalInformation) : ExceptionBase(kind) {
    // Sets the text, so it comes before the log line, which reads it back through what().
    initMessage(additionalInformation);
    try {
        Logging::getModule("Image").fatal("Exception during Imagelib usage: %s", what());
    } catch (...) {
        // The failure that is being reported matters more than its log line.
    }
}

std::string Exception::getKindName(unsigned kind) const {
    switch (kind) {
    case IncompatibleFormat:
        return "CodecException::IncomapatibleFormat";
    case BadStream:
        return "CodecException::BadStream";
    case NotReadableStream:
        return "CodecException::NotReadableStream";
    case NotWritableStream:
        return "CodecException::NotWritableStream";
    case FormatError:
        return "CodecException::FormatError";
    case IllegalState:
        return "CodecException::IllegalState";
    case MemoryError:
        return "CodecException::MemoryError";
    case SingleImage:
        return "CodecException::SingleImage";
    case NotImplemented:
        return "CodecException::NotImplemented";
    case ImpossibleConversion:
        return "ConverterException::ImpossibleConvertion";
    // Kind 0, which the constructor without a kind passes, has no case above and ends here, as
    // does any number outside Kind.
    default:
        return ExceptionBase::getKindName(kind);
    }
}

} // namespace Mirath::Image
