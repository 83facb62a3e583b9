#include "game/events/events_registration.h"

#include "engine/data/type_registry.h"
#include "game/events/model/errands/duration_quest_badges.h"

namespace Pellory {

void RegisterEventsTypes(TypeRegistry& registry) {
    registry.Add<DurationQuestAvailableSlotBadgeDataSource>()
        .Add<DurationQuestCollectableBadgeDataSource>()
        .Add<CityDurationQuestTimerMenuButtonBadgeDataSource>()
        .Add<ClanDurationQuestTimerMenuButtonBadgeDataSource>();
}

} // namespace Pellory
