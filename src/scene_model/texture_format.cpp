/*
 * Turns the optional codes of the three mappings into plain numbers, or throws an Exception whose
 * text starts with the operation the caller named.
 */
#include "scene_model/texture_format.h"

#include "scene_model/exception.h"

namespace Mirath::EngineModel {

namespace {

uint32_t require(std::optional<uint32_t> code, const char* operation, const char* problem) {
    if (!code)
        throw Exception(std::string(operation) + ": " + problem);
    return *code;
}

} // namespace

uint32_t requireInternalFormat(uint32_t space, const char* operation) {
    return require(toInternalFormat(space), operation, "Unknown internal format");
}

uint32_t requireDataFormat(uint32_t space, const char* operation) {
    return require(toDataFormat(space), operation, "Unknown data format");
}

uint32_t requireDataType(uint32_t pixelFormat, const char* operation) {
    // The text is chosen before the code is looked at and does not decide on the refusal; Double
    // is refused because toDataType has no code for it.
    return require(toDataType(pixelFormat), operation,
                   pixelFormat == Image::ColorConfig::Double
                       ? "Can`t use Image::ColorConfig::Format::Double image as texture"
                       : "Unknown data type");
}

} // namespace Mirath::EngineModel
