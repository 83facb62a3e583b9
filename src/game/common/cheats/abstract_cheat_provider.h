#pragma once

#include "engine/assets/asset.h"
#include "game/common/cheats/chat_cheat.h"

namespace Pellory {

/// One feature's chat cheats, which are data, and the handlers of their arguments, which its constructor adds.
class AbstractCheatProvider : public Asset {
public:
    /// How data writes the list: cheats under a heading, which may be empty.
    struct Section {
        std::string title;
        std::vector<ChatCheat> cheats;

        static void Describe(Fields<Section>& fields);
    };

    /// Its place among the providers.
    virtual int SortOrder() const = 0;

    /// Hands it the handlers and the list.
    void SetUIManager(const Handle<ICheatDebugUIManager>& manager);
    const CheatArgumentHandlers& ArgumentHandlers() const { return argumentHandlers; }

    static void Describe(Fields<AbstractCheatProvider>& fields);

protected:
    using OnCommandUpdated = Completion<void(const std::string&)>;

    /// An option that shows `label` and stands for `id`.
    static std::string IdOption(const std::string& label, int64_t id);
    /// For a list of options: puts the chosen one, or the id that it stands for, in the argument's place.
    static OnCommandUpdated FillIn(const std::string& command, const std::string& argument, OnCommandUpdated onUpdated);

    Handle<ICheatDebugUIManager> uiManager;
    CheatArgumentHandlers argumentHandlers;

private:
    std::vector<ChatCheatListEntry> ChatCheatList() const;

    std::vector<Section> sections;
};

} // namespace Pellory
