#include "engine/data/type_registry.h"
#include "game/story/model/quests/story_quest_badges.h"
namespace Pellory {
namespace {

/// Counts the gauntlet's quests in which the player can do something, such as collecting a reward.
class GauntletQuestBadgeDataSource final : public AbstractQuestBadgeDataSource {
    const UIViews& GetUiViews() const override { return uiViews; }

    const UIViews uiViews{UIView::GAUNTLET};
};

} // namespace

const Registration gauntletQuestBadgeDataSource([](TypeRegistry& types) { types.Add<GauntletQuestBadgeDataSource>(); });

} // namespace Pellory
