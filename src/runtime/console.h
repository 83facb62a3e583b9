#pragma once

#include "runtime/object.h"

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace Engine {

enum class LogType { Log, Warning, Error, Exception };

/// The lowest log, safe on any thread. The engine writes here; the game's logger sits on top.
/// A context is the object that a line concerns, and is shown after it.
class Console {
public:
    using Writer = std::function<void(LogType type, const std::string& line)>;

    static void Write(LogType type, std::string_view text, const Object* context = nullptr);

    static void Log(std::string_view text, const Object* context = nullptr);
    static void LogWarning(std::string_view text, const Object* context = nullptr);
    static void LogError(std::string_view text, const Object* context = nullptr);
    static void LogException(const std::exception& error, const Object* context = nullptr);

    /// Lines of a lesser type are dropped.
    static void SetFilter(LogType leastType);

    /// Sends lines elsewhere and returns the writer before. None means the standard error stream.
    static Writer SetWriter(Writer writer);
};

/// Runs `action`; what it throws is logged against `context`. Returns whether it ran to its end.
template <class Action>
bool RunLogged(const Object* context, Action&& action) {
    try {
        action();
        return true;
    } catch (const std::exception& error) {
        Console::LogException(error, context);
        return false;
    }
}

} // namespace Engine
