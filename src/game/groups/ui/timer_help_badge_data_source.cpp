/*
 * Watches the group's help requests in `TimerStore` and sets the badge to the number that
 * `TimerService` counts as helpable.
 */
#include "game/groups/ui/timer_help_badge_data_source.h"

#include "engine/data/type_registry.h"
#include "game/common/timers/timer_service.h"
#include "game/common/timers/timer_store.h"

namespace Pellory {

// `Observe` uses `Instance()`, so the store has to exist before it runs.
bool TimerHelpBadgeDataSource::CanObserve() const {
    return TimerStore::TryInstance() != nullptr;
}

void TimerHelpBadgeDataSource::Observe() {
    Watch(TimerStore::Instance().groupHelpRequests);
}

void TimerHelpBadgeDataSource::UpdateBadgeCount() {
    SetCount(TimerService::GetHelpableGroupHelpRequestCount());
}

const Registration timerHelpBadgeDataSource([](TypeRegistry& types) { types.Add<TimerHelpBadgeDataSource>(); });

} // namespace Pellory
