#pragma once

#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_service.h"

namespace Pellory {

/// Tracks work that the player has started, such as a construction or a research. The work runs from the record's
/// `startDate` to its `completionDate`. To shorten it, the player can ask the crew for help once, and can watch one
/// video.
template <class T>
class HelpableTimerTracker : public TimerTrackerOf<T> {
public:
    int GetDuration() const override {
        return model ? this->SecondsBetween(model->startDate, model->completionDate) : this->NON_ZERO_NUMBER;
    }

    int64_t FinishTime() const override { return model ? model->completionDate : this->NEVER; }

    bool CanBeHelped() const override {
        return model && !model->helpRequested && TimerService::CanRequestHelpForTimer(*this);
    }

    bool CanBeSpedUpWithVideo() const override {
        return this->CanBeSpedUp() && model && model->rewardedVideoWatchCount == 0 &&
               TimerService::CanSpeedupTimerWithVideo(*this);
    }

protected:
    HelpableTimerTracker(int64_t id, TimerType timerType, Ref<T> record,
                         TimerTraits traits = {.canBeFree = true, .canBeSpedUp = true, .tutorialTracked = true})
        : TimerTrackerOf<T>(id, timerType, std::move(record), traits) {}

    using TimerTrackerOf<T>::model;
};

} // namespace Pellory
