/*
 * Supplies the two general handlers that ask the tester for a number or a text and write it into a
 * command. The constructor registers them by name, and a cheat's argument selects one through its
 * `replacementDelegate`. Each handler opens a dialog and returns; the command is passed on later,
 * when the dialog is submitted.
 */
#include "game/common/cheats/core_cheat_provider.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace Pellory {

CoreCheatProvider::CoreCheatProvider() {
    // These names are what cheat data refers to, so renaming one here means changing the data as
    // well.
    argumentHandlers.Add("EnterInt", {this, &CoreCheatProvider::EnterInt});
    argumentHandlers.Add("EnterString", {this, &CoreCheatProvider::EnterString});
}

void CoreCheatProvider::Describe(Fields<CoreCheatProvider>& fields) {
    fields.Inherit<AbstractCheatProvider>().Add("sortOrder", &CoreCheatProvider::sortOrder);
}

void CoreCheatProvider::EnterInt(const std::string& command, const std::string& argument, OnUpdated onCommandUpdated) {
    const auto onSubmit = [=](const std::optional<std::string>& text) {
        // A cancelled dialog is treated like empty text. The parsed number is written rather than
        // the text, so "007" becomes 7. The filter removes minus signs, so negative numbers can't
        // be entered.
        if (const std::optional<int> number = TryParse<int>(text.value_or("")))
            onCommandUpdated(ReplaceAll(command, argument, ToText(*number)));
    };
    if (uiManager)
        uiManager->ShowTextEntry("Enter A Number", "Enter a number to replace argument " + argument,
                                 /*startingValue=*/"10000", onSubmit, ICheatDebugUIManager::REGEX_NUMBERS_ONLY);
}

void CoreCheatProvider::EnterString(const std::string& command, const std::string& argument,
                                    OnUpdated onCommandUpdated) {
    const auto onSubmit = [=](const std::optional<std::string>& text) {
        // `argument` is the placeholder for the text in `command`. The text gets no spaces, so that it is a single
        // word.
        if (text)
            onCommandUpdated(ReplaceAll(command, argument, ReplaceAll(*text, " ", "_")));
    };
    if (uiManager)
        uiManager->ShowTextEntry("Enter A String", "Enter a string to replace argument " + argument,
                                 /*startingValue=*/"", onSubmit, ICheatDebugUIManager::REGEX_ALL);
}

const Registration coreCheatProvider([](TypeRegistry& types) {
    types.Add<CoreCheatProvider>().Add<ArtifactCheatProvider>();
});

} // namespace Pellory
