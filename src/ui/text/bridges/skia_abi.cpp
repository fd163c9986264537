/*
 * Works on the library's objects through raw memory: counts, deleting function and style are
 * reached at fixed byte offsets from the handle. The counting functions read through it without a
 * test for null, which `shareTypeface` and `OwnedHandle` make beforehand.
 */
#include "ui/text/bridges/skia_abi.h"

#include <atomic>
#include <cstring>

namespace Mirath::UIEngine::Skia {

namespace {

constexpr std::size_t strongCountOffset = 8; // after the pointer to the virtual table
constexpr std::size_t weakCountOffset = 12;

constexpr SkiaInterface::Style boldBit = 1;
constexpr SkiaInterface::Style italicBit = 2;

std::atomic_ref<int32_t> getCount(Handle object, std::size_t offset) {
    return std::atomic_ref<int32_t>(*reinterpret_cast<int32_t*>(static_cast<char*>(object) + offset));
}

template <typename T>
T readField(Handle object, std::size_t offset) {
    // Copied byte by byte, so the read does not depend on the alignment or declared type of what
    // lies there.
    T value;
    std::memcpy(&value, static_cast<const char*>(object) + offset, sizeof value);
    return value;
}

// Through the second entry of the virtual table: the object is of no class that the engine could name.
void deleteObject(Handle object) {
    using Destructor = void (*)(Handle);
    readField<const Destructor*>(object, 0)[1](object);
}

} // namespace

void addReference(Handle object) {
    ++getCount(object, strongCountOffset);
}

void dropReference(Handle object) {
    if (--getCount(object, strongCountOffset) == 0)
        deleteObject(object);
}

// The weak count is touched only by the call that brings the strong one to zero. Counts of 1 and 1
// lead to deletion; with 1 and 2 the memory stays for the remaining weak reference.
void dropTypefaceReference(Handle typeface) {
    if (--getCount(typeface, strongCountOffset) == 0 && --getCount(typeface, weakCountOffset) == 0)
        deleteObject(typeface);
}

Handle shareTypeface(Handle typeface) {
    if (typeface != nullptr)
        addReference(typeface);
    return typeface;
}

FontStyle toFontStyle(SkiaInterface::Style style) {
    return {.weight = uint16_t(style & boldBit ? 700 : 400), .width = 5, .slant = (style & italicBit) != 0};
}

SkiaInterface::Style readTypefaceStyle(Handle typeface, uint32_t version) {
    if (version < release6)
        return readField<SkiaInterface::Style>(typeface, 20);
    // Releases 6 and 7 keep the record at byte 28, later ones at 20. A weight of 600 or more reads
    // as bold, so 700 with a slant of 1 gives 3.
    const auto style = readField<FontStyle>(typeface, version < release8 ? 28 : 20);
    return (style.weight > 599 ? boldBit : 0) | (style.slant != 0 ? italicBit : 0);
}

} // namespace Mirath::UIEngine::Skia
