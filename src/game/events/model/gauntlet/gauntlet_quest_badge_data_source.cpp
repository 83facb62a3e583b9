#include "engine/data/type_registry.h"
#include "game/story/model/quests/story_quest_badges.h"
namespace Pellory {
namespace {

/// Counts the quests of the gauntlet that have something to collect.
class GauntletQuestBadgeDataSource final : public AbstractQuestBadgeDataSource {
    const UIViews& GetUiViews() const override { return uiViews; }

    const UIViews uiViews{UIView::GAUNTLET};
};

} // namespace

const Registration gauntletQuestBadgeDataSource([](TypeRegistry& types) { types.Add<GauntletQuestBadgeDataSource>(); });

} // namespace Pellory
