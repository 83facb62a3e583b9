/*
 * Passes messages to the engine's console, where ordinary ones are filtered by level and cut to
 * length, while exceptions are written whatever the minimum level is.
 */
#include "foundation/logging/console_logger.h"

#include "foundation/utility/string_extension.h"
#include "runtime/console.h"

namespace Nuvo {
namespace {

LogType TypeOf(LogLevel level) {
    switch (level) {
    case LogLevel::DEBUG: return LogType::Log;
    case LogLevel::WARNING: return LogType::Warning;
    default: return LogType::Error;
    }
}

} // namespace

void ConsoleLogger::Log(LogLevel level, const std::string& message, const Object* context) {
    // The levels ascend from DEBUG to ERROR, so a minimum of WARNING drops only DEBUG.
    if (level < minLogLevel)
        return;
    for (const std::string& piece : StringExtension::Chop(message, MAX_LOG_LENGTH))
        Console::Write(TypeOf(level), piece, context);
}

void ConsoleLogger::LogException(const std::exception& error, const std::string& message, const Object* context) {
    Console::LogError(message, context);
    Console::LogException(error);
}

} // namespace Nuvo
