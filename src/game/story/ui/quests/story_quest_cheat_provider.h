#pragma once

#include "game/common/cheats/abstract_cheat_provider.h"

namespace Pellory {

/// Offers the handler "ChooseStoryQuestAndStage", which fills in the ids of a quest and of one of its stages.
class StoryQuestCheatProvider final : public AbstractCheatProvider {
public:
    StoryQuestCheatProvider();

    int SortOrder() const override { return 700; }

private:
    void ChooseStoryQuestAndStage(const std::string& command, const std::string& argument,
                                  OnCommandUpdated onCommandUpdated);
};

} // namespace Pellory
