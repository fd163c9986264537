#pragma once

// Writes to the Android log, with the module as the tag. Safe for any thread.

#include "core/logging/appender.h"

namespace Mirath::Logging {

class AppenderAndroid : public Appender {
public:
    void write(const Event& event, const std::string& text) override;
    const std::string& getName() const override;
};

} // namespace Mirath::Logging
