/*
 * Describes a provider's cheat sections as data and hands their contents to the debug UI as one
 * flat list for the chat.
 */
#include "game/core/cheats/abstract_cheat_provider.h"

#include "runtime/fields.h"

namespace Pellory {

void AbstractCheatProvider::Section::Describe(Fields<Section>& fields) {
    fields.Add("title", &Section::title).Add("cheats", &Section::cheats);
}

void AbstractCheatProvider::Describe(Fields<AbstractCheatProvider>& fields) {
    fields.Add("sections", &AbstractCheatProvider::sections);
}

// The manager must not be null, because it is used at once.
void AbstractCheatProvider::SetUIManager(const Handle<ICheatDebugUIManager>& manager) {
    uiManager = manager;
    uiManager->AddArgumentHandlers(argumentHandlers);
    uiManager->AddChatCheats(ChatCheatList());
}

std::vector<ChatCheatListEntry> AbstractCheatProvider::ChatCheatList() const {
    std::vector<ChatCheatListEntry> entries;
    for (const Section& section : sections) {
        // A section titled "A" with two cheats gives three entries. With an empty title it gives
        // two, which follow the previous section's without a break.
        if (!section.title.empty())
            entries.emplace_back(ChatCheatTitle{section.title});
        entries.insert(entries.end(), section.cheats.begin(), section.cheats.end());
    }
    return entries;
}

} // namespace Pellory
