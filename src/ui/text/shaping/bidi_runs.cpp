/*
 * Wraps one ICU analysis of a text in an object that frees it, and reads from it either the
 * direction of the whole or the runs in visual order.
 */
#include "ui/text/shaping/bidi_runs.h"

#include "ui/text/bridges/icu_interface.h"

#include <memory>

namespace Mirath::UIEngine {

namespace {

class BidiAnalysis {
public:
    // ICU keeps pointing at the text, so the text must outlive this object. Anything but
    // U_ZERO_ERROR, even a warning, counts as failure.
    explicit BidiAnalysis(std::u16string_view text) {
        if (!bidi)
            return;
        UErrorCode error = U_ZERO_ERROR;
        icu.setPara(bidi.get(), text.data(), int32_t(text.size()), UBIDI_DEFAULT_LTR, nullptr, &error);
        hasText = error == U_ZERO_ERROR;
    }

    [[nodiscard]] bool isOpen() const { return bidi != nullptr; }
    // Odd levels run from right to left. Without a successful analysis the answer is left to
    // right.
    [[nodiscard]] bool isRightToLeft() const { return hasText && (icu.getParaLevel(bidi.get()) & 1) != 0; }

    // None after a failure.
    [[nodiscard]] std::vector<BidiRun> getRuns() const {
        UErrorCode error = U_ZERO_ERROR;
        const int32_t count = hasText ? icu.countRuns(bidi.get(), &error) : 0;
        if (error != U_ZERO_ERROR)
            return {};
        std::vector<BidiRun> runs;
        // Three Latin letters followed by three Hebrew ones give {0, 3, false} and {3, 6, true}.
        for (int32_t i = 0; i < count; ++i) {
            int32_t start = -1;
            int32_t length = -1;
            const UBiDiDirection direction = icu.getVisualRun(bidi.get(), i, &start, &length);
            if (start < 0 || length < 0)
                return {};
            runs.push_back({std::size_t(start), std::size_t(start + length), direction == UBIDI_RTL});
        }
        return runs;
    }

private:
    // Must be declared before `bidi`, whose initializer uses it.
    const IcuInterface& icu = *getIcuInterface();
    const std::unique_ptr<UBiDi, void (*)(UBiDi*)> bidi{icu.open(), icu.close};
    bool hasText = false;
};

} // namespace

std::vector<BidiRun> findBidiRuns(std::u16string_view text) {
    const BidiAnalysis analysis(text);
    std::vector<BidiRun> runs = analysis.getRuns();
    if (runs.empty() && analysis.isOpen())
        runs.push_back({0, text.size(), analysis.isRightToLeft()});
    return runs;
}

bool isRightToLeft(std::u16string_view text) {
    return !text.empty() && BidiAnalysis(text).isRightToLeft();
}

} // namespace Mirath::UIEngine
