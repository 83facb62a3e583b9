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

/// Runs the tutorial. Its triggers are facts about the game, and decide which stage and sub-step the player has
/// reached. Its hooks are actions during these sub-steps, such as highlighting a button.
class TutorialController final : public SingletonBehaviour<TutorialController> {
public:
    using TriggerType = TutorialTrigger::TriggerType;
    using HookType = TutorialHook::HookType;

    static constexpr const char* TUTORIAL_RUNNING_HTTP_HEADER = "Tutorial-Running";

    /// Returns the controller while the tutorial is running or paused. Otherwise returns null.
    static TutorialController* RunningInstance();

    /// Starts the tutorial if it is stopped. It stops by itself when the player has completed all of its tracks, which
    /// are series of stages. If `forceContinueRunning` is set, it doesn't stop.
    void StartRunning();
    bool IsRunning() const { return state != State::STOPPED; }

    // This and the next function pause the tutorial while a full-screen promotion or the display of rewards is open.

    static void SetIsFullScreenPromoOpen(bool open);
    static void SetIsRewardDisplayOpen(bool open);

    /// If the tutorial is neither stopped nor paused, checks in the next frame which stage and sub-step the player has
    /// reached. If the sub-step has changed, or if `repeatSubStep` is set, this also updates the hooks and the
    /// conversation.
    void TryCheck(bool repeatSubStep = false);

    void AddTrigger(const Ref<TutorialTrigger>& trigger);
    void RemoveTrigger(const Ref<TutorialTrigger>& trigger);
    void SetTrigger(const Ref<TutorialTrigger>& trigger, bool isPresent);
    void ClearTriggerType(TriggerType type);
    const ActiveTutorialTriggers& ActiveTriggers() const { return activeTriggers; }

    // This and the next function add and remove elements of the user interface that the tutorial can highlight. If
    // several elements have the same name, the first visible one is highlighted.

    void AddTutorialUIItem(TutorialUIItem& item);
    void RemoveTutorialUIItem(TutorialUIItem& item);
    /// Checks which element of the user interface the tutorial must highlight now, and updates the highlight. Must be
    /// called after an element was shown or hidden.
    void UpdateHighlight();

    static void Describe(Fields<TutorialController>& fields);

private:
    static constexpr float leastResubmitDelay = 0.5f, maxResubmitDelay = 10;

    enum class State { STOPPED, RUNNING, PAUSED };

    struct Track {
        /// The number of the last stage that has begun.
        int stage = 0;
        /// The sub-step that the player has reached in the current stage, counted from 0. It is -1 before the first
        /// sub-step, and null while no stage is running.
        std::optional<int> subStepIndex;
        HashSet<Ref<TutorialHook>> activeHooks;
        Dictionary<Ref<TutorialHook>, Ref<RunningRoutine>> delayRoutinesByHook;
    };

    void StopRunning();

    Routine CheckTracksNextFrame();
    void CheckTracks(bool repeatSubStep);
    bool TutorialShouldBeStarted(const TutorialStage& stage);
    void StartOrContinueStage(Ref<TutorialStage> stage, bool repeatSubStep);
    void OnStageCompleted(const TutorialStage& stage);
    void EndStage(Track& track);
    /// Reports completed stages of all tracks to the server, one after the other.
    void SubmitNextStage();
    /// Waits for `delay` seconds and calls `SubmitNextStage` again. This is used after a completed stage could not be
    /// reported to the server.
    Routine SubmitLater(float delay);

    /// Begins and ends the actions of the tutorial, according to the sub-step that the player has reached.
    /// `subStepNumber` counts from 1, and is 0 before the first sub-step. `conversation` is the conversation of this
    /// sub-step, and may be null. Actions that start at this sub-step wait until the conversation is over.
    void UpdateHooks(const TutorialStage& stage, int subStepNumber, const Ref<TutorialConversation>& conversation);
    void DisableHooks(Track& track);
    Routine BeginHookLater(int track, Ref<TutorialHook> hook);
    void BeginHook(const Ref<TutorialHook>& hook);
    void EndHook(const Ref<TutorialHook>& hook);
    /// The tutorial can guide the player to a control. If the `NavigationController` has lost this target before the
    /// player reached it, sets the target again.
    void OnNavigationTargetUpdate();
    Handle<TutorialUIItem> FindHighlightedItem() const;

    // The next functions keep the triggers up to date when the game's stores change.

    void ObserveGame();
    void CheckAfterChange() { TryCheck(); }
    void OnTutorialCheckpointUpdate(const std::vector<int>& added, const std::vector<int>& removed);
    void OnUserHeroUpdate();
    void OnUserMarchesUpdate(const Dictionary<RealmKey, Ref<March>>& previousMarches);
    void OnEquippedLandSlotsUpdate();
    void OnUserEquipmentInstancesUpdate();
    /// Replaces all triggers of one type with `triggers`.
    void ReplaceTriggers(TriggerType type, const ActiveTutorialTriggers& triggers);
    void OnStoryQuestProgressionUpdate(const std::vector<int64_t>& stageInstanceIds);
    void OnStoryQuestChoiceResultsUpdate();
    void OnCompetitionProgressUpdate();
    void OnNavigationComplete(const Ref<NavigationHint>& target);

    /// Whether the tutorial keeps running after all tracks are complete.
    bool forceContinueRunning = false;
    /// Whether the tutorial's conversations are skipped.
    bool suppressConversation = false;

    State state = State::STOPPED;
    bool isFullScreenPromoOpen = false;
    bool isRewardDisplayOpen = false;
    bool isCheckScheduled = false;
    bool mustRepeatSubStep = false;

    ActiveTutorialTriggers activeTriggers;
    Dictionary<int, Track> tracks;
    /// Maps each track, which is a series of tutorial stages, to its completed stages that the server hasn't confirmed
    /// yet.
    Dictionary<int, std::vector<int>> completedTutorialsToSubmit;
    bool isSubmitting = false;
    float resubmitDelay = leastResubmitDelay;
    /// Counts how many equal copies of each tutorial hook are active. The hook's action begins with the first copy, and
    /// ends with the last.
    Dictionary<Ref<TutorialHook>, int> activeHookInstanceCounts;
    Dictionary<std::string, HashSet<Handle<TutorialUIItem>>> tutorialUIItemsByName;
    Handle<TutorialUIItem> highlightedItem;
    ObservationSet observations;
};

} // namespace Pellory
