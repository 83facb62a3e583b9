#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/story/records/tutorial_hook.h"
#include "game/story/records/tutorial_trigger.h"
#include "observation/observation_set.h"
#include "runtime/dictionary.h"

namespace Nuvo {
struct NavigationHint;
}

namespace Pellory {

struct March;
struct RealmKey;
struct TutorialConversation;
struct TutorialStage;
class TutorialUIItem;

/// Runs the tutorial. Facts about the game are its triggers. They tell which stage is under way and how far, and so
/// which hooks are active and what is said. The persistent scene starts it.
class TutorialController final : public SingletonBehaviour<TutorialController> {
public:
    using TriggerType = TutorialTrigger::TriggerType;
    using HookType = TutorialHook::HookType;

    static constexpr const char* TUTORIAL_RUNNING_HTTP_HEADER = "Tutorial-Running";

    /// Null while it is stopped. During a pause it still takes note of what comes and goes.
    static TutorialController* RunningInstance();

    /// Does nothing unless it is stopped. It stops by itself once every track is complete.
    void StartRunning();
    bool IsRunning() const { return state != State::STOPPED; }

    // The tutorial pauses while either is open. Without a tutorial these do nothing.

    static void SetIsFullScreenPromoOpen(bool open);
    static void SetIsRewardDisplayOpen(bool open);

    /// In the next frame, looks where the player stands. Unless forced, nothing more happens at the same sub-step.
    void TryCheck(bool force = false);

    void AddTrigger(const Ref<TutorialTrigger>& trigger);
    void RemoveTrigger(const Ref<TutorialTrigger>& trigger);
    void SetTrigger(const Ref<TutorialTrigger>& trigger, bool isPresent);
    void ClearTriggerType(TriggerType type);
    const ActiveTutorialTriggers& ActiveTriggers() const { return activeTriggers; }

    // For the elements that a hook may highlight. The first visible one of a name is.

    void AddTutorialUIItem(TutorialUIItem& item);
    void RemoveTutorialUIItem(TutorialUIItem& item);
    /// After one was shown or hidden.
    void UpdateHighlight();

    static void Describe(Fields<TutorialController>& fields);

private:
    static constexpr float leastResubmitDelay = 0.5f, maxResubmitDelay = 10;

    enum class State { STOPPED, RUNNING, PAUSED };

    struct Track {
        /// The last to have begun.
        int stage = 0;
        /// The sub-step that the stage under way has reached, from 0; -1 before the first, and none between stages.
        std::optional<int> subStepIndex;
        HashSet<Ref<TutorialHook>> activeHooks;
        Dictionary<Ref<TutorialHook>, Ref<RunningRoutine>> pendingHooks;
    };

    void StopRunning();

    Routine Check();
    void CheckTracks(bool force);
    bool TutorialShouldBeStarted(const TutorialStage& stage);
    void CheckTutorialStage(Ref<TutorialStage> stage, bool force);
    void OnStageCompleted(const TutorialStage& stage);
    void EndStage(Track& track);
    /// One at a time, of all tracks.
    void SubmitNextStage();
    /// After a failure, when another track may have something that the server accepts.
    Routine SubmitLater(float delay);

    /// The conversation is that of the sub-step, if any. Its hooks wait until it is over.
    void UpdateHooks(const TutorialStage& stage, int subStep, const Ref<TutorialConversation>& conversation);
    void DisableHooks(Track& track);
    Routine BeginHookLater(int track, Ref<TutorialHook> hook);
    void BeginHook(const Ref<TutorialHook>& hook);
    void EndHook(const Ref<TutorialHook>& hook);
    /// The hand returns when the player has strayed in a circle, or was led elsewhere in between.
    void OnNavigationTargetUpdate();
    Handle<TutorialUIItem> FindHighlightedItem() const;

    // The triggers that mirror the game.

    void ObserveGame();
    void HookCheck() { TryCheck(); }
    void OnTutorialCheckpointUpdate(const std::vector<int>& added, const std::vector<int>& removed);
    void OnUserHeroUpdate();
    void OnUserMarchesUpdate(const Dictionary<RealmKey, Ref<March>>& changes);
    void OnEquippedLandSlotsUpdate();
    void OnUserEquipmentInstancesUpdate();
    /// Those of one type.
    void ReplaceTriggers(TriggerType type, const ActiveTutorialTriggers& triggers);
    void OnStoryQuestProgressionUpdate(const std::vector<int64_t>& stageInstanceIds);
    void OnStoryQuestChoiceResultsUpdate();
    void OnCompetitionProgressUpdate();
    void OnNavigationComplete(const Ref<NavigationHint>& target);

    /// Keeps running when every track is complete.
    bool forceContinueRunning = false;
    /// Leaves out what would be said.
    bool suppressConversation = false;

    State state = State::STOPPED;
    bool isFullScreenPromoOpen = false;
    bool isRewardDisplayOpen = false;
    bool isCheckScheduled = false;
    bool isCheckForced = false;

    ActiveTutorialTriggers activeTriggers;
    Dictionary<int, Track> tracks;
    /// The stages of each track that the server has not confirmed yet.
    Dictionary<int, std::vector<int>> completedTutorialsToSubmit;
    bool isSubmitting = false;
    float resubmitDelay = leastResubmitDelay;
    /// Equal hooks act as one, from the first to begin until the last to end.
    Dictionary<Ref<TutorialHook>, int> activeHookInstanceCounts;
    Dictionary<std::string, HashSet<Handle<TutorialUIItem>>> tutorialUIItemsByName;
    Handle<TutorialUIItem> highlightedItem;
    ObservationSet observations;
};

} // namespace Pellory
