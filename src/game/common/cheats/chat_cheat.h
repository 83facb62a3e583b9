#pragma once

#include "runtime/callback.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <variant>

namespace Pellory {

/// A placeholder in a cheat's command, and the name of the handler that asks for its value.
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

/// A function that asks the tester for the value of one argument. It replaces `argument` in the command with this
/// value, and passes the new command to `onCommandUpdated`.
using CheatArgReplacementDelegate = Callback<void(const std::string& command, const std::string& argument,
                                                  Completion<void(const std::string&)> onCommandUpdated)>;
using CheatArgumentHandlers = Dictionary<std::string, CheatArgReplacementDelegate>;

/// Interface of the screen that shows the cheats and asks for their arguments.
class ICheatDebugUIManager {
public:
    /// Regular expressions for `ShowTextEntry`. Characters that match are removed from the text that the tester enters.
    static constexpr const char* REGEX_NUMBERS_ONLY = "[^0-9]";
    static constexpr const char* REGEX_SIMPLE_ONLY = "[^a-zA-Z0-9 ]";
    static constexpr const char* REGEX_ALL = "";

    virtual ~ICheatDebugUIManager() = default;

    /// `onSubmit` receives null if the tester cancels the dialog.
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
