#pragma once

#include "game/story/model/quests/story_quest_badges.h"

namespace Pellory {

/// Counts the crises that the player has averted, and whose rewards wait.
class CrisisQuestBadgeDataSource final : public AbstractQuestBadgeDataSource {
    const UIViews& GetUiViews() const override { return uiViews; }

    const UIViews uiViews{UIView::CRISIS};
};

} // namespace Pellory
