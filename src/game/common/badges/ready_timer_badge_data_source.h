#pragma once

#include "game/common/badges/abstract_badge_data_source.h"
#include "game/common/timers/abstract_timer_tracker_manager.h"

namespace Pellory {

/// Counts the finished timers of some types whose results the player can collect.
class ReadyTimerBadgeDataSource : public AbstractBadgeDataSource {
public:
    static void Describe(Fields<ReadyTimerBadgeDataSource>& fields);

private:
    bool CanObserve() const override;
    void Observe() override;
    void UpdateBadgeCount() override;

    std::vector<TimerType> types;
    std::vector<Ref<TimerTrackerMap>> timers;
};

} // namespace Pellory
