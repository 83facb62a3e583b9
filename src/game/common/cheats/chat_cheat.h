#pragma once

#include "runtime/callback.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <variant>

namespace Pellory {

/// A placeholder in a command, and the name of the handler that fills it in.
struct CheatArg {
    std::string argString;
    std::string replacementDelegate;

    static void Describe(Fields<CheatArg>& fields);
};

/// A command that a tester can send through the chat.
struct ChatCheat {
    std::string name;
    std::string tooltip;
    std::string command;
    std::vector<CheatArg> args;

    static void Describe(Fields<ChatCheat>& fields);
};

struct ChatCheatTitle {
    std::string title;
};

using ChatCheatListEntry = std::variant<ChatCheatTitle, ChatCheat>;

/// Asks the tester for a value, and reports the command with it in the place of `argument`.
using CheatArgReplacementDelegate = Callback<void(const std::string& command, const std::string& argument,
                                                  Completion<void(const std::string&)> onCommandUpdated)>;
using CheatArgumentHandlers = Dictionary<std::string, CheatArgReplacementDelegate>;

/// Whatever shows the cheats and their dialogs.
class ICheatDebugUIManager {
public:
    /// Patterns of the characters to strip from an entry.
    static constexpr const char* REGEX_NUMBERS_ONLY = "[^0-9]";
    static constexpr const char* REGEX_SIMPLE_ONLY = "[^a-zA-Z0-9 ]";
    static constexpr const char* REGEX_ALL = "";

    virtual ~ICheatDebugUIManager() = default;

    /// `onSubmit` gets nothing when the dialog is cancelled.
    virtual void ShowTextEntry(const std::string& title, const std::string& description,
                               const std::string& startingValue,
                               Completion<void(const std::optional<std::string>&)> onSubmit,
                               const std::string& limitRegex) = 0;
    virtual void ShowStringListSelection(const std::string& title, const std::vector<std::string>& searchOptions,
                                         Completion<void(const std::string&)> onSelect, bool shouldSplit,
                                         bool shouldSort) = 0;
    virtual void AddArgumentHandlers(const CheatArgumentHandlers& argumentHandlers) = 0;
    virtual void AddChatCheats(const std::vector<ChatCheatListEntry>& chatCheatList) = 0;
};

} // namespace Pellory
