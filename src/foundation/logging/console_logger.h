#pragma once

#include "foundation/logging/app_logger.h"

namespace Nuvo {

/// Writes the log messages to the `Console` of the engine.
class ConsoleLogger : public Object, public IAppLogger {
public:
    /// The longest message in UTF-16 units. `Log` writes a longer one in several pieces.
    static constexpr int MAX_LOG_LENGTH = 15000;

    explicit ConsoleLogger(LogLevel minLogLevel) : minLogLevel(minLogLevel) {}

    void Log(LogLevel level, const std::string& message, const Object* context) override;
    void LogException(const std::exception& error, const std::string& message, const Object* context) override;

private:
    LogLevel minLogLevel;
};

} // namespace Nuvo
