/*
 * Copies each recorded GL call into every living capture, and tells the recording library whether
 * to skip the driver. Captures enter a shared list when constructed and leave it when destroyed.
 * One mutex guards that list, the calls and the answers, so threads may record while a test takes
 * the calls.
 */
#include "platform/gles/call_capture.h"

#include <mutex>
#include <utility>

namespace platform {

namespace {

std::mutex mutex;

std::vector<GlCallCapture*>& captures() {
    // Never destroyed, so a thread can still record while the process exits.
    static auto* const list = new std::vector<GlCallCapture*>;
    return *list;
}

// glUniform3fv has 3 numbers an element, glUniformMatrix4fv 16, glUniformMatrix2x3fv 6; other functions 0.
size_t uniformSize(std::string_view name) {
    constexpr std::string_view vectorPrefix = "glUniform", matrixPrefix = "glUniformMatrix";
    if (!name.starts_with(vectorPrefix) || !name.ends_with("fv"))
        return 0;
    const bool isMatrix = name.starts_with(matrixPrefix);
    name.remove_prefix(isMatrix ? matrixPrefix.size() : vectorPrefix.size());
    const size_t columns = name[0] - '0';
    if (!isMatrix)
        return columns;
    return columns * (name[1] == 'x' ? name[2] - '0' : columns);
}

// The count is the second argument and the address the last: glUniform3fv with count 2 gives 6
// floats. They are copied at once, since the caller may reuse its memory after the call.
std::vector<float> uniformValues(const char* name, const std::vector<GlArgument>& arguments) {
    const size_t size = uniformSize(name);
    const auto* values = size ? reinterpret_cast<const float*>(arguments.back().bits) : nullptr;
    const double count = size ? arguments[1].number : 0;
    if (!values || count <= 0)
        return {};
    return {values, values + size * size_t(count)};
}

} // namespace

GlCallCapture::GlCallCapture() {
    std::lock_guard lock(mutex);
    captures().push_back(this);
}

GlCallCapture::~GlCallCapture() {
    std::lock_guard lock(mutex);
    std::erase(captures(), this);
}

std::vector<GlCall> GlCallCapture::take() {
    std::lock_guard lock(mutex);
    return std::exchange(calls, {});
}

void GlCallCapture::answerAll(uint64_t result) {
    std::lock_guard lock(mutex);
    answer = result;
}

std::optional<uint64_t> GlCallRecorder::record(const char* name, std::vector<GlArgument> arguments) {
    std::lock_guard lock(mutex);
    if (captures().empty())
        return std::nullopt;
    std::optional<uint64_t> answer;
    // Where several captures have an answer, the one constructed last wins.
    for (GlCallCapture* capture : captures())
        answer = capture->answer ? capture->answer : answer;
    // Without the driver the addresses are a test's inventions.
    std::vector<float> values = answer ? std::vector<float>() : uniformValues(name, arguments);
    const GlCall call{name, std::move(arguments), std::move(values), std::this_thread::get_id()};
    for (GlCallCapture* capture : captures())
        capture->calls.push_back(call);
    return answer;
}

} // namespace platform
