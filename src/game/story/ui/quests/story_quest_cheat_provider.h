#pragma once

#include "game/common/cheats/abstract_cheat_provider.h"

namespace Pellory {

/// Adds the argument "ChooseStoryQuestAndStage" to cheat commands. It lets a tester choose a quest and a stage from a
/// list, and inserts their ids into the command.
class StoryQuestCheatProvider final : public AbstractCheatProvider {
public:
    StoryQuestCheatProvider();

    int SortOrder() const override { return 700; }

private:
    void ChooseStoryQuestAndStage(const std::string& command, const std::string& placeholder,
                                  OnCommandUpdated onCommandUpdated);
};

} // namespace Pellory
