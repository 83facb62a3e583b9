#pragma once

#include "foundation/logging/app_logger.h"
#include "runtime/format.h"

namespace Nuvo {

/// Writes messages to the log. It adds the time in UTC, and passes each message to all loggers. Can be used on any
/// thread.
///
///     Logging::LogError("{0}: Unknown hero {1}", Logging::GetLogPrefix(this), heroId);
///
/// If there are arguments, the message is a pattern for `Format`. Otherwise, it is written unchanged. The object that a
/// message is about can be passed as `context`, before the message.
class Logging {
public:
    template <class... Args>
    static void Log(std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::DEBUG, /*context=*/nullptr, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void Log(const Object* context, std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::DEBUG, context, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogWarning(std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::WARNING, /*context=*/nullptr, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogWarning(const Object* context, std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::WARNING, context, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogError(std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::ERROR, /*context=*/nullptr, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogError(const Object* context, std::string_view message, const Args&... arguments) {
        DoLog(LogLevel::ERROR, context, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogException(const std::exception& error, std::string_view message, const Args&... arguments) {
        DoLogException(error, /*context=*/nullptr, message, {ToFormatArgument(arguments)...});
    }

    template <class... Args>
    static void LogException(const std::exception& error, const Object* context, std::string_view message,
                             const Args&... arguments) {
        DoLogException(error, context, message, {ToFormatArgument(arguments)...});
    }

    /// Returns the type and the name of the object that writes a message. Only nodes and their components have names.
    /// For other objects, this returns the hash code instead.
    static std::string GetLogPrefix(const Object* sender);

    /// Adds a logger, which then receives all messages. Loggers run in the order in which they were added. The first
    /// one is a `ConsoleLogger`, which exists from the beginning.
    static void AddLogger(Ref<IAppLogger> logger);
    static void RemoveLogger(const Ref<IAppLogger>& logger);

private:
    using Arguments = std::initializer_list<Value>;

    static void DoLog(LogLevel level, const Object* context, std::string_view message, Arguments arguments);
    static void DoLogException(const std::exception& error, const Object* context, std::string_view message,
                               Arguments arguments);
};

} // namespace Nuvo
