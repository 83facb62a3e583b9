#pragma once

#include "engine/assets/asset.h"
#include "game/common/cheats/chat_cheat.h"

namespace Pellory {

/// The cheats of one feature, which are listed in a data file. A cheat is a command that testers can send through the
/// chat. Subclasses can add handlers that ask the tester for the arguments of a command.
class AbstractCheatProvider : public Asset {
public:
    /// A list of cheats in the data file, under a heading that may be empty.
    struct Section {
        std::string title;
        std::vector<ChatCheat> cheats;

        static void Describe(Fields<Section>& fields);
    };

    /// Returns the number by which the providers are sorted.
    virtual int SortOrder() const = 0;

    /// Passes the argument handlers and the list of cheats to the manager.
    void SetUIManager(const Handle<ICheatDebugUIManager>& manager);
    const CheatArgumentHandlers& ArgumentHandlers() const { return argumentHandlers; }

    static void Describe(Fields<AbstractCheatProvider>& fields);

protected:
    using OnOptionChosen = Completion<void(const std::string& option)>;
    using OnCommandUpdated = Completion<void(const std::string& command)>;

    /// Returns an option that consists of `label` and `id`, for a list from which the tester chooses.
    /// `FillInWhenChosen` writes only the id into the command.
    static std::string IdOption(const std::string& label, int64_t id);
    /// Returns a callback for a list from which the tester chooses an option. The callback replaces `placeholder` in
    /// `command` with the chosen option, and passes the new command to `onUpdated`. For an `IdOption`, it uses only the
    /// id.
    static OnOptionChosen FillInWhenChosen(const std::string& command, const std::string& placeholder,
                                           OnCommandUpdated onUpdated);

    Handle<ICheatDebugUIManager> uiManager;
    CheatArgumentHandlers argumentHandlers;

private:
    std::vector<ChatCheatListEntry> ChatCheatList() const;

    std::vector<Section> sections;
};

} // namespace Pellory
