#include "game/story/ui/tutorial/tutorial_controller.h"

#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/scenes/vignette_controller.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/quests/story_quest_extension.h"
#include "game/story/model/tutorial/tech_tree_store_utility.h"
#include "game/story/model/tutorial/tutorial_conversation_extension.h"
#include "game/story/model/tutorial/tutorial_service.h"
#include "game/story/model/tutorial/tutorial_store.h"
#include "game/story/ui/quests/story_quest_service.h"
#include "game/story/ui/tutorial/tutorial_ui_item.h"
#include "net/remote_client.h"
#include "runtime/fields.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Returns the index of the last sub-step whose triggers are satisfied, or -1. The triggers of earlier sub-steps don't
/// matter.
int ReachedSubStepIndex(const TutorialStage& stage, const ActiveTutorialTriggers& triggers) {
    int index = static_cast<int>(stage.subSteps.size()) - 1;
    while (index >= 0 && !TutorialSubStepExtension::AreTriggersMet(*stage.subSteps[index], triggers))
        --index;
    return index;
}

/// Whether the hook is active at this sub-step. Sub-steps count from 1 here, and 0 is the time before the first.
bool CoversSubStep(const TutorialHook& hook, int subStep) {
    return hook.startSubStep.value_or(subStep) <= subStep && subStep < hook.endSubStep.value_or(INT32_MAX);
}

/// Starts the quest if it is available. It may have been started already, because the tutorial does its current actions
/// again after each pause.
void StartStoryQuest(int questId) {
    const Ref<StoryQuest> quest = TechTreeStore::Tables().storyQuests[questId];
    if (quest && StoryQuestExtension::IsAvailable(*quest, /*treatAutoStartingQuestsAsAvailable=*/true))
        StoryQuestService::StartStoryQuest(questId, UserStore::Instance().UserId());
}

} // namespace

TutorialController* TutorialController::RunningInstance() {
    TutorialController* controller = TryInstance();
    return controller && controller->IsRunning() ? controller : nullptr;
}

void TutorialController::StartRunning() {
    if (state != State::STOPPED)
        return;
    state = State::RUNNING;
    AddTrigger(New<TutorialTrigger>(TriggerType::INITIAL_TRIGGER));
    ObserveGame();
    // Looks for a stage that can begin.
    TryCheck();
}

void TutorialController::StopRunning() {
    // All valid tracks are complete, so `EndStage` has normally ended all hooks. This clears what is left.
    state = State::STOPPED;
    for (const auto& [number, track] : tracks) {
        for (const auto& [hook, routine] : track.delayRoutinesByHook)
            StopRoutine(routine);
    }
    tracks.Clear();
    activeTriggers.Clear();
    activeHookInstanceCounts.Clear();
    UpdateHighlight();
    tutorialUIItemsByName.Clear();
}

void TutorialController::SetIsFullScreenPromoOpen(bool open) {
    if (TutorialController* controller = TryInstance()) {
        controller->isFullScreenPromoOpen = open;
        controller->TryCheck(/*repeatSubStep=*/true);
    }
}

void TutorialController::SetIsRewardDisplayOpen(bool open) {
    if (TutorialController* controller = TryInstance()) {
        controller->isRewardDisplayOpen = open;
        controller->TryCheck(/*repeatSubStep=*/true);
    }
}

void TutorialController::TryCheck(bool repeatSubStep) {
    const bool mustPause = isFullScreenPromoOpen || isRewardDisplayOpen;
    if (state == State::STOPPED || (state == State::PAUSED && mustPause))
        return;
    // The beginning of a pause also needs a check, because the check ends the actions of the tutorial.
    state = mustPause ? State::PAUSED : State::RUNNING;
    mustRepeatSubStep |= repeatSubStep;
    if (isCheckScheduled)
        return;
    isCheckScheduled = true;
    StartRoutine(CheckTracksNextFrame());
}

Routine TutorialController::CheckTracksNextFrame() {
    co_await NextFrame();
    isCheckScheduled = false;
    const bool repeatSubStep = std::exchange(mustRepeatSubStep, false);
    if (state != State::STOPPED)
        CheckTracks(repeatSubStep);
}

void TutorialController::CheckTracks(bool repeatSubStep) {
    const TutorialStore& store = TutorialStore::Instance();
    std::vector<int> trackNumbers = TechTreeStore::Tables().tutorials.Keys();
    std::ranges::sort(trackNumbers);
    for (const int track : trackNumbers) {
        const int lastCompletedStage = store.currentTutorialStage.Get(track);
        const int nextStage = lastCompletedStage + 1;
        // Ends the running stage if the server has completed it by itself. Does nothing if no stage is running.
        if (tracks[track].stage < nextStage)
            EndStage(tracks[track]);
        if (store.completedTutorials.Contains(track))
            continue;
        const Ref<TutorialStage> stage = TutorialStore::FindStage(track, nextStage);
        if (!stage) {
            Logging::LogError("{0}: Missing Tutorial! track:{1} stage:{2}", Logging::GetLogPrefix(this), track,
                              nextStage);
        } else if (TutorialShouldBeStarted(*stage)) {
            // The tracks after this one must wait.
            StartOrContinueStage(stage, repeatSubStep);
            break;
        }
    }
    const auto isCompleted = [&](int track) { return store.completedTutorials.Contains(track); };
    if (std::ranges::all_of(TechTreeStoreUtility::ValidTutorialTracks(), isCompleted)) {
        observations.Clear();
        if (!forceContinueRunning)
            StopRunning();
    }
}

bool TutorialController::TutorialShouldBeStarted(const TutorialStage& stage) {
    return tracks[stage.tutorialTrack].subStepIndex || TutorialStageExtension::CanStart(stage, activeTriggers);
}

void TutorialController::StartOrContinueStage(Ref<TutorialStage> stage, bool repeatSubStep) {
    const int trackNumber = stage->tutorialTrack;
    Track& track = tracks[trackNumber];
    if (state == State::PAUSED)
        return DisableHooks(track);
    // Skips the completed stages, and doesn't wait until the server has confirmed them. When `OnStageCompleted` ends a
    // stage, it resets `track.subStepIndex`.
    while (TutorialStageExtension::IsComplete(*stage)) {
        OnStageCompleted(*stage);
        stage = TutorialStore::FindStage(trackNumber, stage->tutorialStage + 1);
        if (!stage || !TutorialShouldBeStarted(*stage))
            return;
    }

    track.stage = stage->tutorialStage;
    const int index = ReachedSubStepIndex(*stage, activeTriggers);
    const std::optional<int> previousIndex = std::exchange(track.subStepIndex, index);
    // `repeatSubStep` is set after a pause, because the pause has ended the hooks, and after a conversation, because
    // some hooks wait for its end.
    if (previousIndex == index && !repeatSubStep)
        return;
    Ref<TutorialConversation> conversation;
    if (index >= 0 && !suppressConversation)
        conversation = stage->subSteps[index]->conversation;
    constexpr int beforeFirstSubStep = -1;
    if (conversation &&
        TutorialConversationExtension::ShouldDisplay(*conversation, previousIndex.value_or(beforeFirstSubStep), index))
        ConversationStore::Instance().InjectTutorialConversation(conversation);
    UpdateHooks(*stage, /*subStepNumber=*/index + 1, conversation);
    const bool hasJustBegun = !previousIndex;
    if (hasJustBegun)
        TutorialService::ReportTutorialStageStart(trackNumber, stage->tutorialStage);
}

void TutorialController::OnStageCompleted(const TutorialStage& stage) {
    // Returns if this function has already handled the stage. It is called for the same stage again and again until the
    // server has confirmed that the stage is complete. A second `EndStage` could end the next stage.
    std::vector<int>& stagesToSubmit = completedTutorialsToSubmit[stage.tutorialTrack];
    if (std::ranges::find(stagesToSubmit, stage.tutorialStage) != stagesToSubmit.end())
        return;
    stagesToSubmit.push_back(stage.tutorialStage);
    EndStage(tracks[stage.tutorialTrack]);
    // The next stage may lead the player to the same place again.
    ClearTriggerType(TriggerType::NAVIGATION_COMPLETION_TRIGGER);
    if (isSubmitting)
        return;
    isSubmitting = true;
    SubmitNextStage();
}

void TutorialController::EndStage(Track& track) {
    DisableHooks(track);
    track.subStepIndex.reset();
}

void TutorialController::SubmitNextStage() {
    // The track and the number of the stage. The order of the tracks doesn't matter.
    std::optional<std::pair<int, int>> stageToSubmit;
    for (const auto& [track, stages] : completedTutorialsToSubmit) {
        if (!stages.empty())
            stageToSubmit = {track, stages.front()};
    }
    isSubmitting = stageToSubmit.has_value();
    if (!stageToSubmit)
        return;
    const auto onConfirmed = [this, stageToSubmit](const Value&) {
        std::erase(completedTutorialsToSubmit[stageToSubmit->first], stageToSubmit->second);
        resubmitDelay = leastResubmitDelay;
        SubmitNextStage();
    };
    const auto onFailed = [this](const Value&, const std::string&) {
        resubmitDelay = std::min(resubmitDelay * 2, maxResubmitDelay);
        StartRoutine(SubmitLater(resubmitDelay));
    };
    TutorialService::ReportTutorialStage(stageToSubmit->first, stageToSubmit->second, {this, onConfirmed},
                                         {this, onFailed});
}

Routine TutorialController::SubmitLater(float delay) {
    co_await Seconds(delay);
    SubmitNextStage();
}

void TutorialController::UpdateHooks(const TutorialStage& stage, int subStepNumber,
                                     const Ref<TutorialConversation>& conversation) {
    const int trackNumber = stage.tutorialTrack;
    Track& track = tracks[trackNumber];
    // Ends the hooks that don't cover this sub-step, in the order of the stage. The list also needs all hooks that have
    // begun, because the stage may have lost some of them when the tables were replaced.
    const HashSet<Ref<TutorialHook>> hooksOfStage(stage.hooks);
    std::vector<Ref<TutorialHook>> hooksToCheck = stage.hooks;
    for (const std::vector<Ref<TutorialHook>>& begunHooks :
         {track.activeHooks.ToVector(), track.delayRoutinesByHook.Keys()})
        hooksToCheck.insert(hooksToCheck.end(), begunHooks.begin(), begunHooks.end());
    for (const Ref<TutorialHook>& hook : hooksToCheck) {
        if (hooksOfStage.Contains(hook) && CoversSubStep(*hook, subStepNumber))
            continue;
        if (track.activeHooks.Remove(hook))
            EndHook(hook);
        StopRoutine(track.delayRoutinesByHook.Get(hook));
        track.delayRoutinesByHook.Remove(hook);
    }

    const bool isConversationOpen = conversation && !TutorialConversationExtension::IsOver(*conversation);
    for (const Ref<TutorialHook>& hook : stage.hooks) {
        // Hooks of earlier sub-steps don't wait for the conversation.
        const bool waitsForConversation = isConversationOpen && hook->startSubStep == subStepNumber;
        const bool hasBegun = track.activeHooks.Contains(hook) || track.delayRoutinesByHook.Contains(hook);
        if (!CoversSubStep(*hook, subStepNumber) || waitsForConversation || hasBegun)
            continue;
        if (!hook->IsValid()) {
            Logging::LogError("Invalid tutorial hook (track {0} stage {1} substeps {2}-{3} type {4})", trackNumber,
                              stage.tutorialStage, hook->startSubStep, hook->endSubStep, hook->hookType);
        } else if (hook->delay > 0) {
            track.delayRoutinesByHook.Set(hook, StartRoutine(BeginHookLater(trackNumber, hook)));
        } else {
            track.activeHooks.Add(hook);
            BeginHook(hook);
        }
    }
}

void TutorialController::DisableHooks(Track& track) {
    for (const Ref<TutorialHook>& hook : std::exchange(track.activeHooks, {}))
        EndHook(hook);
    for (const auto& [hook, routine] : std::exchange(track.delayRoutinesByHook, {}))
        StopRoutine(routine);
}

Routine TutorialController::BeginHookLater(int track, Ref<TutorialHook> hook) {
    co_await Seconds(hook->delay);
    tracks[track].delayRoutinesByHook.Remove(hook);
    tracks[track].activeHooks.Add(hook);
    BeginHook(hook);
}

void TutorialController::BeginHook(const Ref<TutorialHook>& hook) {
    // If an equal hook of another track is active, the action has already begun.
    const int activeCount = ++activeHookInstanceCounts[hook];
    if (activeCount > 1)
        return;
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    switch (hook->hookType) {
    case HookType::SET_TUTORIAL_CHECKPOINT:
        return TutorialService::MarkTutorialCheckpoint(*hook.As<TutorialCheckpointHook>());
    case HookType::CLEAR_TUTORIAL_TRIGGER_TYPE:
        return ClearTriggerType(static_cast<TriggerType>(hook.As<IntTutorialHook>()->intParameter));
    case HookType::START_STORY_QUEST: return StartStoryQuest(hook.As<IntTutorialHook>()->intParameter);
    case HookType::ENABLE_TUTORIAL_HTTP_HEADER:
        return BaseApplication::Instance().GetRemoteClient().CustomHeaders().Set(TUTORIAL_RUNNING_HTTP_HEADER, "1");
    case HookType::FORCE_NAME_CHANGE: ViewManager::Instance().PresentView(views.viewNameChangePopup); return;
    case HookType::FORCE_SELECT_AVATAR:
        ViewManager::Instance().PresentView(views.viewAvatarSelectionModal,
                                            {/*selectedAvatarId=*/hook.As<IntTutorialHook>()->intParameter});
        return;
    case HookType::NAVIGATION:
        return NavigationController::Instance().SetNavigationTarget(
            New<NavigationHint>(hook.As<JSONTutorialHook>()->jsonParameter->Clone()));
    case HookType::HIGHLIGHT_GAMEOBJECT: return UpdateHighlight();
    }
}

void TutorialController::EndHook(const Ref<TutorialHook>& hook) {
    const int activeCount = --activeHookInstanceCounts[hook];
    if (activeCount > 0)
        return;
    activeHookInstanceCounts.Remove(hook);
    if (hook->hookType == HookType::ENABLE_TUTORIAL_HTTP_HEADER) {
        BaseApplication::Instance().GetRemoteClient().CustomHeaders().Remove(TUTORIAL_RUNNING_HTTP_HEADER);
    } else if (hook->hookType == HookType::NAVIGATION) {
        NavigationController& navigation = NavigationController::Instance();
        const NavigationHint targetOfHook(hook.As<JSONTutorialHook>()->jsonParameter->Clone());
        // `Completes` only compares both targets.
        const bool isStillTarget = targetOfHook.Completes(navigation.NavigationTarget());
        if (isStillTarget)
            navigation.SetNavigationTarget(nullptr);
    } else if (hook->hookType == HookType::HIGHLIGHT_GAMEOBJECT) {
        UpdateHighlight();
    }
}

void TutorialController::OnNavigationTargetUpdate() {
    NavigationController& navigation = NavigationController::Instance();
    if (navigation.NavigationTarget())
        return;
    // Set the target again if it was lost before the player reached it.
    for (const auto& [hook, count] : activeHookInstanceCounts) {
        if (hook->hookType != HookType::NAVIGATION)
            continue;
        const auto target = New<NavigationHint>(hook.As<JSONTutorialHook>()->jsonParameter->Clone());
        const auto completionTrigger =
            New<JSONTutorialTrigger>(TriggerType::NAVIGATION_COMPLETION_TRIGGER, target->ToJSON());
        // `OnNavigationComplete` adds an equal trigger when the player reaches the target.
        const bool wasReached = activeTriggers.Contains(completionTrigger);
        if (!wasReached)
            return navigation.SetNavigationTarget(target);
    }
}

void TutorialController::AddTrigger(const Ref<TutorialTrigger>& trigger) {
    if (activeTriggers.Add(trigger))
        TryCheck();
}

void TutorialController::RemoveTrigger(const Ref<TutorialTrigger>& trigger) {
    if (activeTriggers.Remove(trigger))
        TryCheck();
}

void TutorialController::SetTrigger(const Ref<TutorialTrigger>& trigger, bool isPresent) {
    isPresent ? AddTrigger(trigger) : RemoveTrigger(trigger);
}

void TutorialController::ClearTriggerType(TriggerType type) {
    if (activeTriggers.RemoveWhere([type](const auto& trigger) { return trigger->triggerType == type; }) > 0)
        TryCheck();
}

void TutorialController::AddTutorialUIItem(TutorialUIItem& item) {
    if (IsRunning() && tutorialUIItemsByName[item.TutorialItemName()].Add(&item))
        UpdateHighlight();
}

void TutorialController::RemoveTutorialUIItem(TutorialUIItem& item) {
    if (tutorialUIItemsByName[item.TutorialItemName()].Remove(&item))
        UpdateHighlight();
}

void TutorialController::UpdateHighlight() {
    const Handle<TutorialUIItem> item = FindHighlightedItem();
    VignetteController* vignette = VignetteController::TryInstance();
    if (!vignette || item == highlightedItem)
        return;
    highlightedItem = item;
    if (item)
        vignette->FocusObject(item->Node());
    else
        vignette->ClearObjectFocus();
}

Handle<TutorialUIItem> TutorialController::FindHighlightedItem() const {
    for (const auto& [hook, count] : activeHookInstanceCounts) {
        if (hook->hookType != HookType::HIGHLIGHT_GAMEOBJECT)
            continue;
        for (const Handle<TutorialUIItem>& item :
             tutorialUIItemsByName.Get(*hook.As<StringTutorialHook>()->strParameter)) {
            if (item && item->CanBeHighlighted())
                return item;
        }
    }
    return nullptr;
}

void TutorialController::Describe(Fields<TutorialController>& fields) {
    fields.Add("forceContinueRunning", &TutorialController::forceContinueRunning)
        .Add("suppressConversation", &TutorialController::suppressConversation);
}

const Registration tutorialController([](TypeRegistry& types) { types.Add<TutorialController>(); });

} // namespace Pellory
