#include "game/minigame/ui/streamer/streamer_populator.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "engine/input/input.h"
#include "engine/tween/tweens.h"
#include "foundation/pools/object_pool.h"
#include "game/common/scenes/background_audio_state_controller.h"
#include "game/common/toasts/pellory_toast_consumer.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/audio/audio_controller.h"
#include "game/minigame/ui/mini_game_complete_populator.h"
#include "game/minigame/ui/mini_game_launcher_populator.h"
#include "game/minigame/ui/mini_game_tracking.h"
#include "game/minigame/ui/streamer/pooled_effects.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_store_utils.h"
#include "game/story/records/story_quest_state.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "platform/device/vibrator.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/views/view_manager.h"

namespace Pellory {

using namespace Streamer;

namespace {

constexpr double burstOriginSeconds = 10;

} // namespace

void StreamerPopulator::Describe(Fields<StreamerPopulator>& fields) {
    using Self = StreamerPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("settings", &Self::streamerSettings)
        .Add("completePopup", &Self::gameCompletePopupView)
        .Add("launcher", &Self::miniGameLauncherViewPair)
        .Add("hints", &Self::hints)
        .Add("items", &Self::items)
        .Add("gameplayUi", &Self::gameplayUiCanvasGroup)
        .Add("failOverlay", &Self::failOverlay)
        .Add("tapPool", &Self::tapEffectPool)
        .Add("scorePool", &Self::scoreEffectPool)
        .Add("playArea", &Self::contentRect);
}

void StreamerPopulator::RuntimeInitialize() {
    // The close button calls this, and so does the button "Leave" after the run.
    AddCallback("on_confirm", &StreamerPopulator::OnClose);
    AddCallback("on_go_live", &StreamerPopulator::StartLevelOnButtonClick);
    items.OnTapped.Add({this, &StreamerPopulator::OnItemTapped});
    items.OnBonusMode.Add({this, &StreamerPopulator::SetBonusModeEnabled});
    widgetData["is_over"] = false;
    streamerSettings->Initialize();
    // Ends the run when the view begins to close, so that the run doesn't go on during the transition. There is no
    // level yet if the view is closed while it is still loading.
    GetViewController()->AddWillTransitionEventListener({this, [this](TransitionType transition) {
                                                             if (transition == TransitionType::Dismiss && currentLevel)
                                                                 Leave();
                                                         }});
}

void StreamerPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, currentLevelIndex);
    currentLevelIndex = std::clamp(currentLevelIndex, 0, std::max(streamerSettings->LevelsCount() - 1, 0));
    PrepareLevel();
}

void StreamerPopulator::StartRuntimePopulating() {
    BackgroundAudioStateController::Instance().SetInMiniGame(true);
    PelloryToastConsumer::Instance().WaitFor(Node());
    // Suppresses the toast which says that a story stage can be completed, because the result screen offers the reward
    // of this stage.
    PelloryToastManager::Instance().DisableToastType(ToastType::StoryQuestStageReadyToComplete);
}

void StreamerPopulator::StopRuntimePopulating() {
    PelloryToastManager::Instance().EnableToastType(ToastType::StoryQuestStageReadyToComplete);
}

void StreamerPopulator::PrepareLevel() {
    currentLevel = streamerSettings->levels.at(currentLevelIndex);
    state->SetTargetPoints(currentLevel->targetPoints);
    UpdateTargetPoints();
    UpdateTimer(SaturatingCast<int>(RoundHalfToEven(currentLevel->durationInSeconds)));
    items.Prepare(currentLevel, state, contentRect);
}

void StreamerPopulator::StartLevelOnButtonClick() {
    if (phase != Phase::Prepared)
        return;
    phase = Phase::CountingIn;
    AudioController::Play("interface.generic.forward");
    StartRoutine(StartCountdown());
    MiniGameTracking::LogMiniGameStarted(streamerSettings->Type(), currentLevelIndex);
}

Routine StreamerPopulator::StartCountdown() {
    // `LiveStreamingEffect` then shows a text until `StartLevel` runs.
    OnCountdownStarted.InvokeAndLogErrors();
    co_await Seconds(countdownStartDelay);
    if (phase != Phase::CountingIn)
        co_return;
    StartRoutine(items.RequiredItemsScaleAnimation());
    Tweens::Fade(*gameplayUiCanvasGroup, 1, gameplayUiFadeDuration);
    StartLevel();
}

void StreamerPopulator::StartLevel() {
    phase = Phase::Playing;
    OnLevelStarted.InvokeAndLogErrors();
    hints.StartTracking(currentLevel->tutorial, state);
    UpdateTimer(CeilToInt(currentLevel->durationInSeconds));
}

void StreamerPopulator::OnUpdate() {
    if (state->IsPaused())
        return;
    for (const Pointer& pointer : Input::Pointers()) {
        if (pointer.phase == PointerPhase::Began)
            ShowTapEffect(pointer.position);
    }
    if (phase != Phase::Playing)
        return;
    playedSeconds += Time::DeltaTime();
    if (playedSeconds > currentLevel->durationInSeconds) {
        UpdateTimer(0);
        return OnCompleted();
    }
    items.SpawnDueItems(playedSeconds);
    const int secondsLeft = CeilToInt(currentLevel->durationInSeconds) - static_cast<int>(playedSeconds);
    if (secondsLeft != shownSeconds)
        UpdateTimer(secondsLeft);
}

void StreamerPopulator::UpdateTimer(int secondsLeft) {
    shownSeconds = secondsLeft;
    OnTimerUpdated.InvokeAndLogErrors(secondsLeft);
    widgetData["time_left"] = ToText(std::max(secondsLeft, 0));
    SetDirty();
}

void StreamerPopulator::UpdateTargetPoints() {
    const int target = state->TargetPoints();
    widgetData["collected_points"] =
        static_cast<float>(state->CollectedPoints()) / static_cast<float>(std::max(target, 1));
    widgetData["collected_points_text"] = Format("{0}/{1}", state->CollectedPoints(), target);
    SetDirty();
}

/// Shows ripples where the player has tapped.
void StreamerPopulator::ShowTapEffect(Vector2 screenPoint) {
    const std::optional<Vector2> position =
        contentRect->ScreenPointToLocal(screenPoint, gameplayUiCanvasGroup->GetCanvas()->ViewingCamera());
    const Handle<StreamerTapEffect> effect = position ? tapEffectPool->Spawn<StreamerTapEffect>() : nullptr;
    if (!effect)
        return;
    effect->Node().SetPosition(contentRect->Node().TransformPoint(Vector3::FromXY(*position, 0)));
    effect->Play();
}

void StreamerPopulator::OnItemTapped(int points, Vector2 position, Color color, ItemCategoryType category) {
    AddPoints(points, position, color, category);
    if (!bonusModeEnabled && category == ItemCategoryType::NEGATIVE)
        ShowFailure();
}

void StreamerPopulator::AddPoints(int points, Vector2 position, Color color, ItemCategoryType category) {
    if (phase != Phase::Playing)
        return;
    if (const Handle<StreamerScoreEffect> effect = scoreEffectPool->Spawn<StreamerScoreEffect>()) {
        effect->Node().SetPosition(contentRect->Node().TransformPoint(Vector3::FromXY(position, 0)));
        effect->Play(points, color);
    }
    if (category == ItemCategoryType::SPECIAL)
        EmitWidgetEvent(StreamerWidgetEventType::SPECIAL_ITEM_COLLECTED);
    // This is checked before the points of the present tap are added. So `OnCollectedTargetPoints` is only invoked by
    // the next tap on an item after the target was reached, if there is one. This event only changes the fake chat.
    if (state->LevelWon() && !hasReachedTarget) {
        hasReachedTarget = true;
        OnCollectedTargetPoints.InvokeAndLogErrors();
    }
    state->CollectPoints(points);
    UpdateTargetPoints();
    OnCollectedPoints.InvokeAndLogErrors(category);
}

void StreamerPopulator::ShowFailure() {
    Vibrator::Vibrate();
    Tweens::KillAllOf(*failOverlay);
    Tweens::NewSequence()
        .Append(Tweens::Fade(*failOverlay, 1, failShowDuration))
        .Append(Tweens::Fade(*failOverlay, 0, failHideDuration));
}

void StreamerPopulator::SetBonusModeEnabled(bool isEnabled) {
    bonusModeEnabled = isEnabled;
    OnBonusModeUpdated.InvokeAndLogErrors();
    if (isEnabled)
        AudioController::Play("stinger.minigame.bonus_mode");
}

void StreamerPopulator::StopRun() {
    phase = Phase::Finished;
    hints.StopTracking();
}

void StreamerPopulator::Leave() {
    StopRun();
    phase = Phase::Left;
    // Ends the mini game's music now, and not when the view has disappeared. After a retry, the next run may have begun
    // by then, and its music would end.
    BackgroundAudioStateController::Instance().SetInMiniGame(false);
}

void StreamerPopulator::OnCompleted() {
    StopRun();
    items.Finish();
    const bool won = state->LevelWon();
    if (won) // Preselects the next level on the designers' level selection.
        streamerSettings->selectedLevel =
            std::clamp(streamerSettings->selectedLevel + 1, 0, streamerSettings->LevelsCount() - 1);
    // This also counts a run that the player has lost.
    streamerSettings->CompleteLevel(won, currentLevelIndex, {this, &StreamerPopulator::OnRunCounted});
    MiniGameTracking::LogMiniGameCompleted(streamerSettings->Type(), currentLevelIndex, won, state->TargetPoints(),
                                           state->CollectedPoints());
    StartRoutine(StartExitSequence());
}

Routine StreamerPopulator::StartExitSequence() {
    OnExitStarted.InvokeAndLogErrors();
    co_await Seconds(exitAnimationDuration);
    if (phase == Phase::Left)
        co_return;
    const bool won = state->LevelWon();
    // The popup's buttons "Claim" and "Leave" run this. "Try Again", which is only offered after a loss, runs `retry`.
    const auto claim = [this, won](const Handle<SceneNode>& button) {
        if (won)
            CollectRewards(button);
        OnClose();
    };
    const auto retry = [this, won] {
        OnClose();
        if (!won)
            ViewManager::Instance().PresentView(
                miniGameLauncherViewPair,
                MiniGameLauncherPopulator::BuildArgs(streamerSettings->Type(), currentLevelIndex));
    };
    // Runs when the popup with the result has closed. Shows a button to leave this view, in case the player has pressed
    // none of the popup's buttons.
    const auto showClose = [this] {
        widgetData["is_over"] = true;
        SetDirty();
    };
    ViewManager::Instance().PresentView(
        gameCompletePopupView, /*onWillPresent=*/nullptr, /*onDidDismiss=*/{this, showClose},
        MiniGameCompletePopulator::BuildArgs(won, state->CollectedPoints(), state->TargetPoints(), {this, claim},
                                             {this, retry}));
}

Ref<StoryQuestInstance> StreamerPopulator::GetLinkedStoryQuestInstance() const {
    for (const Ref<StoryQuestStageInstance>& stage : StoryQuestStoreUtils::GetStoryQuestStageInstances()) {
        if (stage->stageId == currentLevel->availableStoryQuestStage && !stage->rewardsCollected)
            return StoryQuestStore::Instance().storyQuestInstances.Get(stage->questInstanceId);
    }
    return nullptr;
}

void StreamerPopulator::OnRunCounted() {
    isRunCounted = true;
    const Callback<> claim = std::exchange(waitingClaim, nullptr);
    claim.InvokeIfSet();
}

void StreamerPopulator::CollectRewards(const Handle<SceneNode>& claimButton) {
    const Ref<StoryQuestInstance> instance = GetLinkedStoryQuestInstance();
    if (!instance)
        return;
    // Creates a node at the position of the claim button, from which the rewards burst. The button itself disappears
    // before the server answers.
    const Handle<RectTransform> origin =
        RectTransform::Create("MiniGameCompleteRewardsBurstOrigin", &ViewManager::Instance().Node());
    if (claimButton)
        origin->Node().SetPosition(claimButton->Position());
    const Callback<> collect{origin, [instance, node = &origin->Node()] {
                                 node->DestroyAfter(burstOriginSeconds);
                                 StoryQuestListPopulatorUtils::OnCollectQuest({instance, Handle(node)});
                             }};
    // The server pays the reward only for a win that it has counted.
    if (isRunCounted)
        collect();
    else
        waitingClaim = collect;
}

void StreamerPopulator::OnClose() {
    ViewManager::Instance().DismissAllViewsInViewLayer(GetViewController()->viewHash);
}

const Registration streamerPopulator([](TypeRegistry& types) { types.Add<StreamerPopulator>(); });

} // namespace Pellory
