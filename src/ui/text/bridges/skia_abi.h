#pragma once

// What the adapters of the Skia table know of the library's objects without its headers: where their counts
// lie, how they are deleted, and what its smart pointers and font styles look like. For any thread.

#include "core/system/non_copyable.h"
#include "core/system/system_properties.h"
#include "ui/text/bridges/skia_interface.h"

#include <utility>

namespace Mirath::UIEngine::Skia {

using Handle = SkiaInterface::Handle;

inline constexpr uint32_t release6 = Runtime::makeAndroidVersion(6, 0, 0);
inline constexpr uint32_t release7 = Runtime::makeAndroidVersion(7, 0, 0);
inline constexpr uint32_t release8 = Runtime::makeAndroidVersion(8, 0, 0);

void addReference(Handle object);
void dropReference(Handle object);
// Typefaces have a weak count besides.
void dropTypefaceReference(Handle typeface);

// The library's smart pointer. Only a type with a destructor is returned through a hidden pointer and passed
// by address, as the library expects.
template <void (*drop)(Handle)>
class OwnedHandle : private System::NonCopyable {
public:
    explicit OwnedHandle(Handle adopted) : object(adopted) {}
    ~OwnedHandle() {
        if (object != nullptr)
            drop(object);
    }

    [[nodiscard]] Handle get() const { return object; }
    [[nodiscard]] Handle release() { return std::exchange(object, nullptr); }

private:
    Handle object;
};

using OwnedObject = OwnedHandle<dropReference>;
using OwnedTypeface = OwnedHandle<dropTypefaceReference>;

// The same typeface with one more reference; null stays null.
[[nodiscard]] Handle shareTypeface(Handle typeface);

struct FontStyle {
    uint16_t weight;
    uint8_t width;
    uint8_t slant;
};

[[nodiscard]] FontStyle toFontStyle(SkiaInterface::Style style);
// No function tells it: it is read where that release keeps it.
[[nodiscard]] SkiaInterface::Style readTypefaceStyle(Handle typeface, uint32_t version);

} // namespace Mirath::UIEngine::Skia
