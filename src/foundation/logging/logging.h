#pragma once

#include "foundation/logging/app_logger.h"
#include "runtime/format.h"

namespace Nuvo {

/// The game's logger: stamps each line with the UTC time and hands it to every sink. Safe on any thread.
///
///     Logging::LogError("{0}: Unknown hero {1}", Logging::GetLogPrefix(this), heroId);
///
/// With arguments the message is a `Format` pattern; without, it is logged as it stands. The
/// object that a line concerns, if any, goes before the message.
class Logging {
public:
    template <class... Args>
    static void Log(std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::DEBUG, nullptr, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void Log(const Object* context, std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::DEBUG, context, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogWarning(std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::WARNING, nullptr, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogWarning(const Object* context, std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::WARNING, context, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogError(std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::ERROR, nullptr, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogError(const Object* context, std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::ERROR, context, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogException(const std::exception& error, std::string_view message, const Args&... arguments) {
        DoLogException(error, nullptr, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogException(const std::exception& error, const Object* context, std::string_view message,
                             const Args&... arguments) {
        DoLogException(error, context, message, {ToFormatArgument(arguments)...});
    }

    /// Names the sender of a line: its type, with its name in a scene or else its hash code.
    static std::string GetLogPrefix(const Object* sender);

    /// The sinks begin with a `ConsoleLogger` and are called in the order they were added.
    static void AddLogger(Ref<IAppLogger> logger);
    static void RemoveLogger(const Ref<IAppLogger>& logger);

private:
    using Arguments = std::initializer_list<Value>;

    static void DoLog(LogLevel level, const Object* context, std::string_view message, Arguments arguments);
    static void DoLogException(const std::exception& error, const Object* context, std::string_view message,
                               Arguments arguments);
};

} // namespace Nuvo
