/*
 * Turns the sections of a cheat data file into one flat list and hands it, with the argument
 * handlers, to the screen that shows the cheats. It also gives subclasses a matching pair of
 * helpers: `IdOption` builds a readable option, and `FillInWhenChosen` takes the id back out of
 * it.
 */
#include "game/common/cheats/abstract_cheat_provider.h"

#include "runtime/fields.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

// Shared by `IdOption` and `FillInWhenChosen`, which must agree on it.
constexpr const char* idSeparator = " ---- ";

} // namespace

void AbstractCheatProvider::Section::Describe(Fields<Section>& fields) {
    fields.Add("title", &Section::title).Add("cheats", &Section::cheats);
}

void AbstractCheatProvider::Describe(Fields<AbstractCheatProvider>& fields) {
    fields.Add("sections", &AbstractCheatProvider::sections);
}

void AbstractCheatProvider::SetUIManager(const Handle<ICheatDebugUIManager>& manager) {
    // The manager must not be null, since it is used right away. It is also kept, so that handlers
    // can open dialogs later.
    uiManager = manager;
    uiManager->AddArgumentHandlers(argumentHandlers);
    uiManager->AddChatCheats(ChatCheatList());
}

std::string AbstractCheatProvider::IdOption(const std::string& label, int64_t id) {
    return label + idSeparator + std::to_string(id);
}

auto AbstractCheatProvider::FillInWhenChosen(const std::string& command, const std::string& placeholder,
                                             OnCommandUpdated onUpdated) -> OnOptionChosen {
    // Captures copies, because the tester chooses only after this function has returned.
    const auto onOptionChosen = [=](const std::string& option) {
        // The option may come from `IdOption`. Then only its id is used.
        const std::string id(Split(option, idSeparator).back());
        onUpdated(ReplaceAll(command, placeholder, id));
    };
    return onOptionChosen;
}

std::vector<ChatCheatListEntry> AbstractCheatProvider::ChatCheatList() const {
    std::vector<ChatCheatListEntry> entries;
    for (const Section& section : sections) {
        // A section without a title adds no heading, so its cheats appear to continue the section
        // before it.
        if (!section.title.empty())
            entries.emplace_back(ChatCheatTitle{section.title});
        entries.insert(entries.end(), section.cheats.begin(), section.cheats.end());
    }
    return entries;
}

} // namespace Pellory
