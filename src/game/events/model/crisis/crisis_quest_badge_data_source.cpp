#include "engine/data/type_registry.h"
#include "game/story/model/quests/story_quest_badges.h"
namespace Pellory {
namespace {

/// Counts the crisis quests in which the player can do something, such as collecting the rewards.
class CrisisQuestBadgeDataSource final : public AbstractQuestBadgeDataSource {
    const UIViews& GetUiViews() const override { return uiViews; }

    const UIViews uiViews{UIView::CRISIS};
};

} // namespace

const Registration crisisQuestBadgeDataSource([](TypeRegistry& types) { types.Add<CrisisQuestBadgeDataSource>(); });

} // namespace Pellory
