#include "engine/data/type_registry.h"
#include "game/story/model/quests/story_quest_badges.h"
namespace Pellory {
namespace {

/// Counts the crises that the player has averted, and whose rewards wait.
class CrisisQuestBadgeDataSource final : public AbstractQuestBadgeDataSource {
    const UIViews& GetUiViews() const override { return uiViews; }

    const UIViews uiViews{UIView::CRISIS};
};

} // namespace

const Registration crisisQuestBadgeDataSource([](TypeRegistry& types) { types.Add<CrisisQuestBadgeDataSource>(); });

} // namespace Pellory
