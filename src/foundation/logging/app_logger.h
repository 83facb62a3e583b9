#pragma once

#include "runtime/enum_names.h"
#include "runtime/object.h"

namespace Nuvo {

NAMED_ENUM(LogLevel, DEBUG = 1, WARNING, ERROR);

/// A sink of `Logging`. It gets finished lines, on any thread. The context may be null.
class IAppLogger {
public:
    virtual ~IAppLogger() = default;

    virtual void Log(LogLevel level, const std::string& message, const Object* context) = 0;
    virtual void LogException(const std::exception& error, const std::string& message, const Object* context) = 0;
};

} // namespace Nuvo
