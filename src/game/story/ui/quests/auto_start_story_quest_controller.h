#pragma once

#include "engine/scene/component.h"
#include "game/common/records/timer_state.h"
#include "net/exponential_backoff.h"
#include "observation/observation_set.h"

namespace Pellory {

/// Starts the quests that need no tap, as soon as their conditions are met. Tries again after a failure.
class AutoStartStoryQuestController final : public Component {
public:
    void StartStoryQuests();

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;

    ObserverCallback<> StartQuestsCallback() { return {this, &AutoStartStoryQuestController::StartStoryQuests}; }
    Routine TryToStart();
    void OnAttemptEnded(bool wasSuccessful);

    void StartObservingCooldownTimers();
    void OnCooldownTimerUpdate(TimerState timerState);

    void ObserveStoryQuestAges();
    Routine CheckStoryQuestAges();
    /// Some quests can only start a certain time after another quest. Returns the number of seconds until the first of
    /// these waits is over. It is negative if that time has already passed. Null if no available quest has begun such
    /// a wait.
    static std::optional<double> SecondsUntilAgePrerequisiteIsMet();

    ObservationSet cooldownObservations;
    bool areQuestsAutoStarting = false;
    ExponentialBackoffWithJitter startQuestsBackoff{0, 2, 60};
    Ref<RunningRoutine> storyQuestAgesRoutine;
};

} // namespace Pellory
