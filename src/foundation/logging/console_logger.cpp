#include "foundation/logging/console_logger.h"

#include "runtime/console.h"
#include "runtime/unicode.h"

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
    if (level < minLogLevel)
        return;
    std::string_view rest = message;
    do {
        const size_t length = Utf16ToByteOffset(rest, MAX_LOG_LENGTH);
        Console::Write(TypeOf(level), rest.substr(0, length), context);
        rest.remove_prefix(length);
    } while (!rest.empty());
}

void ConsoleLogger::LogException(const std::exception& error, const std::string& message, const Object* context) {
    Console::LogError(message, context);
    Console::LogException(error, context);
}

} // namespace Nuvo
