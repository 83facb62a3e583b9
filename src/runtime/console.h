#pragma once

#include "runtime/object.h"

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace Engine {

enum class LogType { Log, Warning, Error, Exception };

/// The basic log. Most code of the game writes to it through `Logging`. Safe to use on any thread. The `context` of a
/// line is the object that the line is about. It is named at the end of the line.
class Console {
public:
    using Writer = std::function<void(LogType type, const std::string& line)>;

    static void Write(LogType type, std::string_view text, const Object* context = nullptr);

    static void Log(std::string_view text, const Object* context = nullptr);
    static void LogWarning(std::string_view text, const Object* context = nullptr);
    static void LogError(std::string_view text, const Object* context = nullptr);
    static void LogException(const std::exception& error, const Object* context = nullptr);

    /// Ignores lines whose type is lower than `leastType`.
    static void SetFilter(LogType leastType);

    /// Sets the function that writes the lines, and returns the previous one. If no function is set, lines go to the
    /// standard error stream.
    static Writer SetWriter(Writer writer);
};

/// Runs `action` and returns true. If it throws, logs the error with `context` and returns false.
template <class Action>
bool RunAndLogErrors(const Object* context, Action&& action) {
    try {
        action();
        return true;
    } catch (const std::exception& error) {
        Console::LogException(error, context);
        return false;
    }
}

} // namespace Engine
