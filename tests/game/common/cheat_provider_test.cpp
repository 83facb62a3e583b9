/*
 * Checks that the argument handlers of the cheat provider replace each placeholder in a command
 * with the tester's entry, and that they leave the command alone if the entry is missing or
 * unusable.
 */
#include "game/common/cheats/core_cheat_provider.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

struct ScriptedTester : Object, ICheatDebugUIManager {
    void ShowTextEntry(const std::string&, const std::string&, const std::string&,
                       Completion<void(const std::optional<std::string>&)> onSubmit, const std::string&) override {
        // Answers at once, so the handler has finished by the time `enter` returns the command.
        onSubmit(entry);
    }
    void ShowStringListSelection(const std::string&, const std::vector<std::string>&,
                                 Completion<void(const std::string&)>, bool, bool) override {}
    void AddArgumentHandlers(const CheatArgumentHandlers& added) override { handlers = added; }
    void AddChatCheats(const std::vector<ChatCheatListEntry>&) override {}

    std::optional<std::string> entry;
    CheatArgumentHandlers handlers;
};

TEST(CoreCheatProvider, PutsOnlyAUsableEntryIntoTheCommand) {
    const Ref<ScriptedTester> tester = New<ScriptedTester>();
    const Ref<CoreCheatProvider> provider = New<CoreCheatProvider>();
    // This call has to come first, because it makes the provider hand over the handlers that
    // `enter` looks up.
    provider->SetUIManager(tester);
    const auto enter = [&](const std::string& handler, std::optional<std::string> entry) {
        // Stays as it is unless the handler calls back, which tells a rejected entry from an
        // accepted one.
        std::string command = "untouched";
        tester->entry = std::move(entry);
        tester->handlers.At(handler)("give N N", "N", [&](const std::string& updated) { command = updated; });
        return command;
    };

    EXPECT_EQ(enter("EnterInt", "0250"), "give 250 250");
    // The number is above 2147483647, the largest 32-bit int, so it is rejected instead of being
    // cut down.
    EXPECT_EQ(enter("EnterInt", "99999999999"), "untouched");
    EXPECT_EQ(enter("EnterString", "two words"), "give two_words two_words");
    EXPECT_EQ(enter("EnterString", std::nullopt), "untouched");
}

} // namespace
} // namespace Pellory
