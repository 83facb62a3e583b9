#include "game/minigame/ui/streamer/streamer_populator.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/frame/frame_time.h"
#include "engine/input/input.h"
#include "engine/tween/tweens.h"
#include "foundation/pools/object_pool.h"
#include "game/common/scenes/background_audio_state_controller.h"
#include "game/core/audio/audio_controller.h"
#include "game/minigame/ui/mini_game_complete_populator.h"
#include "game/minigame/ui/mini_game_launcher_populator.h"
#include "game/minigame/ui/mini_game_tracking.h"
#include "game/minigame/ui/streamer/required_item_controller.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/model/conversations/mini_game_conversation.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/model/quests/story_quest_store_utils.h"
#include "game/story/records/story_quest_state.h"
#include "game/story/ui/quests/story_quest_list_populator_utils.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/views/view_manager.h"

namespace Pellory {

using namespace Streamer;

namespace {

constexpr double keptOriginSeconds = 10;

} // namespace

void TutorialStory::Describe(Fields<TutorialStory>& fields) {
    fields.Add("type", &TutorialStory::type)
        .Add("message", &TutorialStory::message)
        .Add("bubble", &TutorialStory::bubblePrefabAddress)
        .Add("position", &TutorialStory::bubblePosition)
        .Add("alignment", &TutorialStory::bubbleAlignment);
}

void TutorialStory::Show(const Callback<>& onRead) const {
    const Ref<MiniGameStage> stage = New<MiniGameStage>();
    stage->stageMessage = message;
    stage->bubbleAddress = bubblePrefabAddress;
    stage->bubblePosition = bubblePosition;
    stage->bubbleAlignment = bubbleAlignment;
    const Ref<MiniGameConversation> conversation = New<MiniGameConversation>();
    conversation->Setup(stage, onRead);
    ConversationStore::Instance().InjectMiniGameConversation(conversation);
}

void StreamerPopulator::ItemLayer::Describe(Fields<ItemLayer>& fields) {
    fields.Add("type", &ItemLayer::type).Add("bonus", &ItemLayer::bonusType).Add("container", &ItemLayer::container);
}

void StreamerPopulator::Describe(Fields<StreamerPopulator>& fields) {
    using Self = StreamerPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("settings", &Self::streamerSettings)
        .Add("completePopup", &Self::gameCompletePopupView)
        .Add("launcher", &Self::miniGameLauncherViewPair)
        .Add("tutorialStories", &Self::tutorialStories)
        .Add("pauseAlpha", &Self::pauseTransitionTargetAlpha)
        .Add("pauseTransition", &Self::pauseTransitionDuration)
        .Add("gameplayUi", &Self::gameplayUiCanvasGroup)
        .Add("foreground", &Self::foregroundContainer)
        .Add("failOverlay", &Self::failOverlay)
        .Add("itemPool", &Self::collectableItemPool)
        .Add("tapPool", &Self::tapSfxPool)
        .Add("scorePool", &Self::scoreSfxPool)
        .Add("playArea", &Self::contentRect)
        .Add("itemLayers", &Self::itemLayers)
        .Add("bonusContainer", &Self::defaultItemLayerBonusContainer)
        .Add("requiredItems", &Self::requiredItems);
}

void StreamerPopulator::RuntimeInitialize() {
    AddCallback("on_confirm", &StreamerPopulator::OnClose);
    AddCallback("on_go_live", &StreamerPopulator::StartLevelOnButtonClick);
    streamerSettings->Initialize();
    // A view that is fading out must not go on with the game. One that was closed while it loaded has no level.
    GetViewController()->AddWillTransitionEventListener({this, [this](TransitionType transition) {
                                                             if (transition == TransitionType::Dismiss && currentLevel)
                                                                 Leave();
                                                         }});
}

void StreamerPopulator::RuntimeSetup(const ValueList& args) {
    ReadArguments(args, currentLevelIndex);
    currentLevelIndex = std::clamp(currentLevelIndex, 0, std::max(streamerSettings->LevelsCount() - 1, 0));
    PrepareLevel();
}

void StreamerPopulator::StartRuntimePopulating() {
    BackgroundAudioStateController::Instance().SetInMiniGame(true);
}

void StreamerPopulator::PrepareLevel() {
    currentLevel = streamerSettings->levels.at(currentLevelIndex);
    state->SetTargetPoints(currentLevel->targetPoints);
    UpdateTargetPoints();
    UpdateTimer(SaturatingCast<int>(RoundHalfToEven(currentLevel->durationInSeconds)));
    ShowRequiredItems();
}

void StreamerPopulator::ShowRequiredItems() {
    const std::vector<Ref<RequiredItem>>& required = currentLevel->requiredItems;
    for (const Handle<RequiredItemController>& slot : requiredItems)
        slot->Disable();
    if (required.size() == 1)
        return requiredItems.back()->Setup(required.front());
    for (size_t i = 0; i < std::min(required.size(), requiredItems.size()); ++i)
        requiredItems[i]->Setup(required[i]);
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
    OnCountdownStarted.InvokeLogged();
    co_await Seconds(countdownStartDelay);
    if (phase != Phase::CountingIn)
        co_return;
    StartRoutine(RequiredItemsScaleAnimation());
    Tweens::Fade(*gameplayUiCanvasGroup, 1, gameplayUiHideDuration);
    StartLevel();
}

Routine StreamerPopulator::RequiredItemsScaleAnimation() {
    std::vector<Handle<SceneNode>> shown;
    for (const Handle<RequiredItemController>& slot : requiredItems) {
        slot->Node().SetLocalScale({});
        if (slot->Node().IsActiveSelf())
            shown.push_back(&slot->Node());
    }
    co_await Seconds(requiredItemsShowDelay);
    for (const Handle<SceneNode>& slot : shown) {
        Tweens::Scale(*slot, 1, requiredItemScaleDuration).WithEase(Ease::OutBack);
        co_await Seconds(requiredItemIntervalDuration);
    }
}

void StreamerPopulator::StartLevel() {
    phase = Phase::Playing;
    OnLevelStarted.InvokeLogged();
    currentLevel->tutorial->StartTracking(state, {this, &StreamerPopulator::OnTutorialTriggered});
    spawns = SpawnPlan::Of(*currentLevel);
    UpdateTimer(CeilToInt(currentLevel->durationInSeconds));
}

void StreamerPopulator::OnUpdate() {
    if (state->IsPaused())
        return;
    for (const Pointer& pointer : Input::Pointers()) {
        if (pointer.phase == PointerPhase::Began)
            SpawnTapSfx(pointer.position);
    }
    if (phase != Phase::Playing)
        return;
    playedSeconds += Time::DeltaTime();
    if (playedSeconds > currentLevel->durationInSeconds) {
        UpdateTimer(0);
        return OnCompleted();
    }
    SpawnDueItems();
    const int secondsLeft = CeilToInt(currentLevel->durationInSeconds) - static_cast<int>(playedSeconds);
    if (secondsLeft != shownSeconds)
        UpdateTimer(secondsLeft);
}

void StreamerPopulator::UpdateTimer(int secondsLeft) {
    shownSeconds = secondsLeft;
    OnTimerUpdated.InvokeLogged(secondsLeft);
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

const TutorialStory* StreamerPopulator::GetTutorialStory(const BaseTrigger& trigger) const {
    const auto story = std::ranges::find(tutorialStories, trigger.StoryType(),
                                         [](const TutorialStory& candidate) { return std::optional(candidate.type); });
    return story != tutorialStories.end() ? &*story : nullptr;
}

void StreamerPopulator::OnTutorialTriggered(const Ref<BaseTrigger>& trigger) {
    const TutorialStory* story = GetTutorialStory(*trigger);
    if (!story)
        return;
    ++openHints;
    state->SetPaused(true);
    Tweens::Fade(*foregroundContainer, pauseTransitionTargetAlpha, pauseTransitionDuration)
        .OnComplete({this, [this, story = *story] { story.Show({this, &StreamerPopulator::OnTutorialCompleted}); }});
}

void StreamerPopulator::OnTutorialCompleted() {
    // Two triggers may fire at once, and the game shows one hint after the other.
    if (--openHints > 0)
        return;
    Tweens::Fade(*foregroundContainer, 0, pauseTransitionDuration).OnComplete({this, [this] {
                                                                                   state->SetPaused(false);
                                                                               }});
}

void StreamerPopulator::StopRun() {
    phase = Phase::Finished;
    currentLevel->tutorial->StopTracking();
    Tweens::KillAllOf(*foregroundContainer);
    // A hint must not outlive the game that it explains.
    ConversationStore& conversations = ConversationStore::Instance();
    for (const auto& conversation : std::vector(conversations.miniGameConversations.Items()))
        conversations.RemoveMiniGameConversation(conversation);
}

void StreamerPopulator::Leave() {
    StopRun();
    phase = Phase::Left;
    // Not once it has gone: by then a retry has opened the next game.
    BackgroundAudioStateController::Instance().SetInMiniGame(false);
}

void StreamerPopulator::OnCompleted() {
    StopRun();
    for (const Handle<StreamerCollectableItem>& item : std::vector(itemObjects))
        item->Finish({this, &StreamerPopulator::RemoveItem});
    const bool won = state->LevelWon();
    if (won)
        streamerSettings->selectedLevel =
            std::clamp(streamerSettings->selectedLevel + 1, 0, streamerSettings->LevelsCount() - 1);
    streamerSettings->CompleteLevel(won, currentLevelIndex, {this, &StreamerPopulator::OnCounted});
    MiniGameTracking::LogMiniGameCompleted(streamerSettings->Type(), currentLevelIndex, won, state->TargetPoints(),
                                           state->CollectedPoints());
    StartRoutine(StartExitSequence());
}

Routine StreamerPopulator::StartExitSequence() {
    OnExitStarted.InvokeLogged();
    co_await Seconds(exitAnimationDuration);
    if (phase == Phase::Left)
        co_return;
    const bool won = state->LevelWon();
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
    // The result can be closed without an answer to it, and then this view needs a way out.
    const auto showClose = [this] {
        widgetData["is_over"] = true;
        SetDirty();
    };
    ViewManager::Instance().PresentView(gameCompletePopupView, nullptr, {this, showClose},
                                        MiniGameCompletePopulator::BuildArgs(won, state->CollectedPoints(),
                                                                             state->TargetPoints(), {this, claim},
                                                                             {this, retry}));
}

Ref<StoryQuestInstance> StreamerPopulator::GetLinkedStoryQuestInstance() const {
    for (const Ref<StoryQuestStageInstance>& stage : StoryQuestStoreUtils::GetStoryQuestStageInstances()) {
        if (stage->stageId == currentLevel->availableStoryQuestStage && !stage->rewardsCollected)
            return StoryQuestStore::Instance().storyQuestInstances.Get(stage->questInstanceId);
    }
    return nullptr;
}

void StreamerPopulator::OnCounted() {
    isCounted = true;
    std::exchange(waitingClaim, nullptr).InvokeIfSet();
}

void StreamerPopulator::CollectRewards(const Handle<SceneNode>& claimButton) {
    const Ref<StoryQuestInstance> instance = GetLinkedStoryQuestInstance();
    if (!instance)
        return;
    // The button goes before the server answers.
    const Handle<RectTransform> origin =
        RectTransform::Create("MiniGameCompleteRewardsBurstOrigin", &ViewManager::Instance().Node());
    if (claimButton)
        origin->Node().SetPosition(claimButton->Position());
    const Callback<> collect{origin, [instance, node = &origin->Node()] {
                                 node->DestroyAfter(keptOriginSeconds);
                                 StoryQuestListPopulatorUtils::OnCollectQuest({instance, Handle(node)});
                             }};
    if (isCounted)
        collect();
    else
        waitingClaim = collect;
}

void StreamerPopulator::OnClose() {
    ViewManager::Instance().DismissAllViewsInViewLayer(GetViewController()->viewHash);
}

} // namespace Pellory
