#pragma once

// The root of the engine's exceptions. Each namespace has one class of its own that names its module and,
// where it has any, its kinds of errors. Thrown by value; immutable after construction.

#include <exception>
#include <string>

namespace Mirath::System {

class ExceptionBase : public std::exception {
public:
    ~ExceptionBase() override = default;

    const char* what() const noexcept override { return message.c_str(); }
    virtual std::string getKindName(unsigned kind) const;
    virtual std::string getModuleName() const = 0;
    virtual std::string composeMessage(const std::string& additionalInformation);

    [[nodiscard]] std::string getMessage() const { return message; }
    [[nodiscard]] std::string getAdditionalInformation() const { return additionalInformation; }

protected:
    explicit ExceptionBase(unsigned kind) : kind(kind) {}

    // Called last by every concrete constructor: only then do its own names of kind and module answer.
    void initMessage(const std::string& additionalInformation);

private:
    unsigned kind = 0;
    std::string message;
    std::string additionalInformation;
};

} // namespace Mirath::System
