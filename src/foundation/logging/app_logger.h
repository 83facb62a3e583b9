#pragma once

#include "runtime/enum_names.h"
#include "runtime/object.h"

namespace Nuvo {

NAMED_ENUM(LogLevel, DEBUG = 1, WARNING, ERROR);

/// Receives all messages that are written with `Logging`, for example to show or send them. Its functions run on the
/// thread that writes the message. `context` is the object that the message is about, or null.
class IAppLogger {
public:
    virtual ~IAppLogger() = default;

    virtual void Log(LogLevel level, const std::string& message, const Object* context) = 0;
    virtual void LogException(const std::exception& error, const std::string& message, const Object* context) = 0;
};

} // namespace Nuvo
