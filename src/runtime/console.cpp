#include "runtime/console.h"

#include "runtime/console_listener.h"
#include "runtime/unicode.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace Engine {
namespace {

struct ConsoleState {
    std::recursive_mutex mutex;
    Console::Writer writer;
    std::atomic<ConsoleListener> listener = nullptr;
    std::atomic<LogType> leastType = LogType::Log;
};

/// Returns the state of the console. It is never destroyed, so that the destructors of other static objects can still
/// log.
ConsoleState& State() {
    static auto* state = new ConsoleState;
    return *state;
}

/// Replaces control characters except tabs and line breaks, and indents every line after the first. The text may come
/// from other players. It must neither control the terminal nor look like a separate log line.
std::string ForTerminal(std::string_view line) {
    std::string result;
    for (size_t position = 0; position < line.size();) {
        const char32_t character = ReadAndAdvance(line, position);
        const bool isControl = character < ' ' || (character >= 0x7F && character < 0xA0);
        if (character == '\n')
            result += "\n    ";
        else
            AppendUtf8(result, isControl && character != '\t' ? replacementCharacter : character);
    }
    return result;
}

void WriteToStandardError(LogType type, const std::string& line) {
    static constexpr std::array labels{"", "warning: ", "error: ", "exception: "};
    std::fprintf(stderr, "%s%s\n", labels[static_cast<size_t>(type)], ForTerminal(line).c_str());
}

} // namespace

void Console::Write(LogType type, std::string_view text, const Object* context) {
    ConsoleState& state = State();
    if (type < state.leastType)
        return;
    std::string line(text);
    if (context)
        line += " [" + context->ToString() + "]";
    if (const ConsoleListener listener = state.listener)
        listener(line, type);
    // The lock only protects the writer. The listener is atomic, and may run on several threads at once.
    const std::lock_guard lock(state.mutex);
    if (state.writer)
        state.writer(type, line);
    else
        WriteToStandardError(type, line);
}

void Console::Log(std::string_view text, const Object* context) {
    Write(LogType::Log, text, context);
}

void Console::LogWarning(std::string_view text, const Object* context) {
    Write(LogType::Warning, text, context);
}

void Console::LogError(std::string_view text, const Object* context) {
    Write(LogType::Error, text, context);
}

void Console::LogException(const std::exception& error, const Object* context) {
    Write(LogType::Exception, ShortTypeName(typeid(error)) + ": " + error.what(), context);
}

void Console::SetFilter(LogType leastType) {
    State().leastType = leastType;
}

Console::Writer Console::SetWriter(Writer writer) {
    const std::lock_guard lock(State().mutex);
    return std::exchange(State().writer, std::move(writer));
}

void SetConsoleListener(ConsoleListener listener) {
    State().listener = listener;
}

} // namespace Engine
