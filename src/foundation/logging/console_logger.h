#pragma once

#include "foundation/logging/app_logger.h"

namespace Nuvo {

/// The sink that writes to the engine's console.
class ConsoleLogger : public Object, public IAppLogger {
public:
    /// A line of more UTF-16 units than this is written in pieces.
    static constexpr int MAX_LOG_LENGTH = 15000;

    explicit ConsoleLogger(LogLevel minLogLevel) : minLogLevel(minLogLevel) {}

    void Log(LogLevel level, const std::string& message, const Object* context) override;
    void LogException(const std::exception& error, const std::string& message, const Object* context) override;

private:
    LogLevel minLogLevel;
};

} // namespace Nuvo
