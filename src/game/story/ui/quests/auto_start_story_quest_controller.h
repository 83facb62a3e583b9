#pragma once

#include "engine/scene/component.h"
#include "game/common/records/timer_state.h"
#include "net/exponential_backoff.h"
#include "observation/observation_set.h"

namespace Pellory {

/// Starts the quests that start by themselves, as soon as they are due. It tries again after a failure, and then rests
/// until something changes that could make another quest due.
class AutoStartStoryQuestController final : public Component {
public:
    void StartStoryQuests();

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;

    ObserverCallback<> StoryQuestUpdate() { return {this, &AutoStartStoryQuestController::StartStoryQuests}; }
    Routine TryToStart();
    void OnAttemptEnded(bool wasSuccessful);

    void StartObservingCooldownTimers();
    void OnCooldownTimerUpdate(TimerState timerState);

    void ObserveStoryQuestAges();
    Routine CheckStoryQuestAges();
    /// In seconds from now, and not positive for one that is reached. Nothing when no quest waits for another's age.
    static std::optional<double> GetShortestAgeExpiry();

    ObservationSet cooldownObservations;
    bool areQuestsAutoStarting = false;
    ExponentialBackoffWithJitter startQuestsBackoff{0, 2, 60};
    Ref<RunningRoutine> storyQuestAgesRoutine;
};

} // namespace Pellory
