#pragma once

// Some platforms keep emoji in a range of private-use code points, with pictures from a Java class. A factory
// tells that range, which never changes. Any thread may ask it.

#include "core/system/non_copyable.h"

#include <cstdint>
#include <jni.h>

namespace Mirath::UIEngine {

class PUAFactoryAndroid {
public:
    virtual ~PUAFactoryAndroid() = default;

    // A local reference that the caller owns; null outside the range.
    [[nodiscard]] virtual jobject getBitmap(uint32_t codePoint) = 0;
    // Both are 0 where there is no range.
    [[nodiscard]] virtual uint32_t getMinimumPua() const = 0;
    [[nodiscard]] virtual uint32_t getMaximumPua() const = 0;
};

// Its Java partner is in the object registry.
class EmojiFactoryAndroid : public PUAFactoryAndroid, private System::NonCopyable {
public:
    // Whatever is missing or fails on the Java side leaves the range empty.
    EmojiFactoryAndroid();
    ~EmojiFactoryAndroid() override;

    [[nodiscard]] jobject getBitmap(uint32_t codePoint) override;
    [[nodiscard]] uint32_t getMinimumPua() const override { return minimumPua; }
    [[nodiscard]] uint32_t getMaximumPua() const override { return maximumPua; }

private:
    void connect(JNIEnv& env, jclass factoryClass);

    jmethodID bitmapMethod = nullptr; // null without a partner
    uint32_t minimumPua = 0;
    uint32_t maximumPua = 0;
};

} // namespace Mirath::UIEngine
