/*
 * Fetches what the driver says about a shader or program as a string, and writes build failures to
 * the debug log, framed by asterisks with a dashed line before each section.
 */
#include "renderer/caches/programs/build_error.h"

#include "core/logging/logging.h"

namespace Mirath::GraphicsEngine {

std::string readInfoLog(GLuint object, decltype(&glGetShaderiv) getParameter,
                        decltype(&glGetShaderInfoLog) getInfoLog) {
    GLint length = 0;
    getParameter(object, GL_INFO_LOG_LENGTH, &length);
    if (length <= 0)
        return {};
    std::string text(static_cast<std::size_t>(length), '\0');
    getInfoLog(object, length, nullptr, text.data());
    // The reported length counts the terminating null: for "bad" it is 4, and the text is cut to
    // 3. If there are only nulls, npos + 1 wraps to 0 and the text ends up empty.
    text.resize(text.find_last_not_of('\0') + 1);
    return text;
}

void logBuildError(std::string_view title,
                   std::initializer_list<std::initializer_list<std::string_view>> sections) {
    const std::string frame(50, '*');
    const std::string separator(50, '-');
    Logging::Module& module = Logging::getModule("Render");
    module.debug() << frame;
    module.debug() << title;
    for (const auto& section : sections) {
        module.debug() << separator;
        for (const std::string_view line : section)
            module.debug() << line;
    }
    module.debug() << frame;
}

} // namespace Mirath::GraphicsEngine
