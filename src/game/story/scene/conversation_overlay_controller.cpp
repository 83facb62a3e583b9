#include "game/story/scene/conversation_overlay_controller.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"
#include "engine/input/tap_guard.h"
#include "engine/tween/tweens.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/stores/time_sync_store.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/march.h"
#include "game/story/model/conversations/conversation_store.h"
#include "runtime/console.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/views/view_manager.h"

#include <algorithm>
#include <cmath>

namespace Pellory {
namespace {

using Stage = AbstractConversationStageAdapter;
using Character = Stage::Character;
using Position = Stage::Position;

constexpr Position sides[] = {Position::Left, Position::Right};

/// The player must be idle for this many seconds before conversations of the category "NONE" may begin. This gives them
/// time to see what the last screen has changed.
constexpr double idleSecondsBeforeConversations = 2;
/// The player is probably watching a march from this many seconds before its arrival until this many seconds after it.
constexpr int watchedSecondsAroundArrival = 30;

/// Whether the player is touching the screen, or is probably watching in the city how one of their marches arrives or
/// fights.
bool IsPlayerBusy() {
    const auto isWatched = [](const Ref<March>& march) {
        const double secondsUntilArrival =
            static_cast<double>(march->arrivalTime) - TimeSyncStore::Instance().CurrentServerTimestamp();
        return (march->IsOutbound() && std::abs(secondsUntilArrival) < watchedSecondsAroundArrival) ||
               RealmService::GetCombatInvolvingMarchAtDestination(*march);
    };
    if (std::ranges::any_of(Input::Pointers(), &Pointer::IsDown))
        return true;
    return IRealmScene::IsShowingRealm() && std::ranges::any_of(RealmStore::Instance().userMarches.Values(), isWatched);
}

/// Returns the character on this side, or null. If there are several, the last one is used.
std::optional<Character> CharacterOn(const Stage& stage, Position side) {
    std::optional<Character> found;
    for (const Character& character : stage.GetCharacters()) {
        if (character.position == side)
            found = character;
    }
    return found;
}

/// Returns the address of the first character who appears on this side in the conversation. Empty if there is none.
std::string FirstAssetOn(AbstractConversationInstanceAdapter& conversation, Position side) {
    for (const Ref<Stage>& stage : conversation.GetStageAdapters()) {
        if (const auto character = CharacterOn(*stage, side))
            return character->characterAsset;
    }
    return {};
}

} // namespace

void ConversationOverlayController::RuntimeInitialize() {
    AddCallback("on_choose", &ConversationOverlayController::OnChooseChoice);
    // Uses the camera of the interface, so that dialogs which the player must answer can lie above the conversation.
    if (const PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance())
        canvas->SetWorldCamera(references->uiCamera);
}

void ConversationOverlayController::StartRuntimePopulating() {
    for (const Position side : sides) {
        Element& element = ElementOn(side);
        element.Setup(narrativeCanvasRectTransform, bubbleNeighbourRectTransforms);
        element.speakingStarted.Add({this, &ConversationOverlayController::StartVoice});
        // The speaker also stops after a punctuation mark. So the buttons may appear before the end of the message.
        element.speakingStopped.Add({this, [this] {
                                         StopVoice();
                                         ShowButtons(true);
                                     }});
    }
    ResetWidgetData();
    observations.Observe(ConversationStore::Instance().conversationsByPriority,
                         {this, &ConversationOverlayController::OnUserConversationsUpdated});
    observations.Observe(ViewManager::Instance().hasBlockingViewsObservable,
                         {this, &ConversationOverlayController::HoldConversationsUntilIdle});
    OnUserConversationsUpdated();
    // Hides the overlay until a conversation begins.
    if (!runningUserConversation)
        Clean();
}

// Choosing what to play

void ConversationOverlayController::OnUserConversationsUpdated() {
    // Search for the same object, not for an equal conversation. If the running conversation was replaced with an equal
    // one, the new one must be played from the start.
    const auto& listed = ConversationStore::Instance().conversationsByPriority;
    if (runningUserConversation && std::ranges::find(listed, runningUserConversation) == listed.end())
        EndConversation();
    // Conversations of the category "NONE" may only start after the player has been idle for a while.
    if (!runningUserConversation && !listed.IsEmpty())
        HoldConversationsUntilIdle();
    ChooseConversation();
}

void ConversationOverlayController::ChooseConversation() {
    if (runningUserConversation || numberOfPauses != 0)
        return;
    for (const ConversationRef& conversation : ConversationStore::Instance().conversationsByPriority.Items()) {
        if (!conversation->CanStart(activeTriggerCategories))
            continue;
        runningUserConversation = conversation;
        stageIndex = 0;
        Node().SetActive(true);
        startRoutine = StartRoutine(StartConversation());
        return;
    }
}

void ConversationOverlayController::ResumeConversation() {
    if (--numberOfPauses == 0)
        OnUserConversationsUpdated();
}

void ConversationOverlayController::AddActiveTriggerCategory(Conversation::TriggerCategory category) {
    activeTriggerCategories.Add(category);
    ChooseConversation();
}

void ConversationOverlayController::RemoveActiveTriggerCategory(Conversation::TriggerCategory category) {
    activeTriggerCategories.Remove(category);
}

void ConversationOverlayController::HoldConversationsUntilIdle() {
    if (idleRoutine)
        idleRoutine->Stop();
    // Conversations of the category "NONE" may only begin when the player is idle, so it isn't active until then.
    RemoveActiveTriggerCategory(Conversation::TriggerCategory::NONE);
    // Use `RunningRoutine`, because `StartRoutine` fails on an inactive node, and this node can be inactive now.
    if (!ViewManager::Instance().HasBlockingViews())
        idleRoutine = RunningRoutine::Start(this, AllowConversationsWhenIdle());
}

Routine ConversationOverlayController::AllowConversationsWhenIdle() {
    for (double idleSeconds = 0; idleSeconds < idleSecondsBeforeConversations; idleSeconds += Time::DeltaTime()) {
        co_await NextFrame();
        if (IsPlayerBusy())
            idleSeconds = 0;
    }
    AddActiveTriggerCategory(Conversation::TriggerCategory::NONE);
}

// Beginning and ending a conversation

Routine ConversationOverlayController::StartConversation() {
    dialogAnimation.Complete();
    std::vector<Position> leavingSides;
    for (const Position side : sides) {
        const std::string& shownCharacter = ElementOn(side).CharacterAsset();
        if (!shownCharacter.empty() && shownCharacter != FirstAssetOn(*runningUserConversation, side))
            leavingSides.push_back(side);
    }
    if (!leavingSides.empty())
        PlayOutroAnimation(leavingSides);
    PreloadConversationElements();
    // This may run inside an observer of the store, so the conversation only begins in the next frame or later.
    co_await NextFrame();
    co_await Until([this] { return !dialogAnimation && loadsInProgress == 0; });
    // Don't begin if conversations are paused now, or if the category of this conversation is no longer active. The
    // conversation stays in the store, so it can begin later.
    const bool isPaused = numberOfPauses != 0;
    if (isPaused || !runningUserConversation->CanStart(activeTriggerCategories)) {
        runningUserConversation = nullptr;
        PlayOutroAnimation({Position::Left, Position::Right});
        co_return;
    }
    runningUserConversation->Begin();
    SetConversationRunning(true);
    EventSystem::TheTapGuard().OnScreenOpenedItself(Node());
    UpdateStage();
}

void ConversationOverlayController::PreloadConversationElements() {
    HashSet<std::string> addresses;
    for (const Ref<Stage>& stage : runningUserConversation->GetStageAdapters()) {
        addresses.Add(stage->GetBubblePrefabAddress());
        for (const Character& character : stage->GetCharacters())
            addresses.Add(character.characterAsset);
    }
    for (const std::string& address : addresses) {
        if (address.empty() || templates.Contains(address))
            continue;
        ++loadsInProgress;
        AssetManager::LoadAssetWithContext<SceneNode>(this, address, {this, [this, address](Ref<SceneNode> loaded) {
                                                                          templates.Set(address, loaded);
                                                                          --loadsInProgress;
                                                                      }});
    }
}

void ConversationOverlayController::EndConversation() {
    const ConversationRef endedConversation = std::exchange(runningUserConversation, nullptr);
    // A conversation that was removed before its first message was shown doesn't count as played.
    const bool wasShown = isConversationRunning.Val();
    StopRoutine(startRoutine);
    StopVoice();
    isCompleting = false;
    SetConversationRunning(false);
    // Pause until `PostComplete` has run. Otherwise, the next conversation could begin before `PostComplete` has opened
    // a screen or begun to reveal rewards.
    PauseConversation();
    if (wasShown)
        RunAndLogErrors(this, [&] { endedConversation->PostComplete(/*caller=*/narrativeCanvasRectTransform); });
    ResumeConversation();
    const bool nextConversationFollows = runningUserConversation != nullptr;
    if (!nextConversationFollows)
        PlayOutroAnimation({Position::Left, Position::Right});
}

void ConversationOverlayController::SetConversationRunning(bool isRunning) {
    isConversationRunning.SetVal(isRunning);
    // Hide the pointer that guides the player, because a tap on its target would only advance the conversation.
    if (NavigationController* guidance = NavigationController::TryInstance())
        guidance->SetPointerHidden(isRunning);
}

void ConversationOverlayController::DropConversation() {
    const ConversationRef droppedConversation = runningUserConversation;
    // If the conversation belongs to a quest, remove it from the store before it ends. Otherwise, its `PostComplete`
    // would start the same conversation again.
    ConversationStore::Instance().RemoveStoryQuestConversation(droppedConversation);
    // `OnUserConversationsUpdated` observes the store, so it may already have ended the conversation.
    if (runningUserConversation == droppedConversation)
        EndConversation();
}

void ConversationOverlayController::PlayOutroAnimation(const std::vector<Position>& leavingSides) {
    dialogAnimation.Complete();
    dialogAnimation = Tweens::NewSequence().Append(Tweens::Fade(*background, 0, backgroundFadeTime));
    // The shade behind the speech bubbles stays if another conversation follows.
    const bool nextConversationFollows = runningUserConversation != nullptr;
    if (!nextConversationFollows)
        dialogAnimation.Join(Tweens::Fade(*shade, 0, backgroundFadeTime));
    for (const Position side : leavingSides)
        dialogAnimation.Join(ElementOn(side).AnimateCharacterOffScreen())
            .Join(ElementOn(side).AnimateSpeechBubbleShrinkOrGrow(/*grow=*/false));
    dialogAnimation.OnComplete({this, [this, leavingSides] {
                                    for (const Position side : leavingSides)
                                        ElementOn(side).Clean();
                                    if (!runningUserConversation)
                                        Clean();
                                }});
}

void ConversationOverlayController::Clean() {
    ResetWidgetData();
    // Refreshes the widgets now and not in the late update, because this function deactivates the node, and an inactive
    // node gets no updates.
    RefreshModels();
    templates.Clear();
    loadsInProgress = 0;
    AssetManager::ReleaseAssetsWithContext(this);
    background->SetAlpha(0);
    shade->SetAlpha(0);
    Node().SetActive(false);
}

// Showing the messages

Ref<Stage> ConversationOverlayController::CurrentStage() const {
    if (!runningUserConversation)
        return nullptr;
    const auto& stages = runningUserConversation->GetStageAdapters();
    return stageIndex < std::ssize(stages) ? stages[stageIndex] : nullptr;
}

void ConversationOverlayController::AdvanceStage() {
    ++stageIndex;
    UpdateStage();
}

void ConversationOverlayController::UpdateStage() {
    dialogAnimation.Complete();
    StopVoice();
    if (!runningUserConversation)
        return;
    const Ref<Stage> stage = CurrentStage();
    if (stage) {
        const bool hasThrown = !RunAndLogErrors(this, [&] { ShowStage(stage); });
        if (hasThrown)
            DropConversation();
    } else if (runningUserConversation->CanAutoEndConversation()) {
        CompleteConversation(/*params=*/{});
    }
}

void ConversationOverlayController::ShowStage(const Ref<Stage>& stage) {
    PopulateStage(*stage);
    dialogAnimation = Tweens::NewSequence();
    if (stageIndex > 0) {
        const Stage& previousStage = *runningUserConversation->GetStageAdapters()[stageIndex - 1];
        Element& previousSpeaker = ElementOn(previousStage.GetBubblePosition());
        dialogAnimation.Append(previousSpeaker.AnimateSpeechBubbleShrinkOrGrow(/*grow=*/false));
        if (previousStage.ShouldHideCharacterOnCompletion())
            dialogAnimation.Append(previousSpeaker.AnimateCharacterOffScreen());
    }
    AppendSpeakerTweens(stage);
    const float backgroundAlpha = stage->GetBackgroundImageAddress().empty() ? 0 : 1;
    const float shadeAlpha = stage->GetBackgroundFade();
    dialogAnimation.Insert(0, Tweens::Fade(*background, backgroundAlpha, backgroundFadeTime))
        .Insert(0, Tweens::Fade(*shade, shadeAlpha, backgroundFadeTime));
}

void ConversationOverlayController::AppendSpeakerTweens(const Ref<Stage>& stage) {
    const Position speakingSide = stage->GetBubblePosition();
    const Position idleSide = speakingSide == Position::Left ? Position::Right : Position::Left;
    Element& speakingElement = ElementOn(speakingSide);
    Element& idleElement = ElementOn(idleSide);

    dialogAnimation.Append(idleElement.AnimateSpeechBubbleShrinkOrGrow(/*grow=*/false));
    const std::optional<Character> listener = CharacterOn(*stage, idleSide);
    if (listener && listener->characterAsset != idleElement.CharacterAsset())
        dialogAnimation.Append(idleElement.DisplayConversationCharacter(*listener, templates))
            .Append(idleElement.AnimateCharacterOntoScreen(/*enters=*/true));
    else if (!idleElement.CharacterAsset().empty())
        dialogAnimation.Append(idleElement.AnimateCharacterStepBack());

    // A message without a speaker is still shown in a speech bubble.
    const Character speaker = CharacterOn(*stage, speakingSide).value_or(Character());
    // Compare now, because `DisplayConversationCharacter` changes `CharacterAsset` at once, and not in the animation.
    const bool isNewSpeaker = speaker.characterAsset != speakingElement.CharacterAsset();
    dialogAnimation.Append(speakingElement.DisplayConversationCharacter(speaker, templates))
        .AppendCallback({this,
                         [this, stage, &speakingElement, name = speaker.characterName] {
                             speakingElement.DisplayConversationBubble(*stage, name, templates);
                         }})
        .Append(isNewSpeaker ? speakingElement.AnimateCharacterOntoScreen(/*enters=*/true)
                             : speakingElement.AnimateCharacterBringToFront(/*stepsForward=*/true))
        .Append(speakingElement.AnimateSpeechBubbleShrinkOrGrow(/*grow=*/true))
        .AppendCallback({&speakingElement, &Element::StartTextAnimation});
}

void ConversationOverlayController::OnConversationClicked() {
    // Ignores taps while a conversation is being prepared or has just ended, so that they don't skip its animations.
    if (!isConversationRunning)
        return;
    const Ref<Stage> stage = CurrentStage();
    const bool isMessageUnfinished = stage && !ElementOn(stage->GetBubblePosition()).AnimationFinished();
    const bool isAnimating = dialogAnimation || isMessageUnfinished;
    // A tap doesn't end a conversation with buttons, which has a single message.
    const bool hasButtons = stage && !runningUserConversation->CanAutoEndConversation();
    if (isAnimating) {
        dialogAnimation.Complete();
        if (stage)
            ElementOn(stage->GetBubblePosition()).FinishTextAnimation();
    } else if (hasButtons) {
        return;
    } else if (stage) {
        AdvanceStage();
    }
    AudioController::Play("interface.dialog.skip");
}

// Filling the widget data

void ConversationOverlayController::PopulateStage(const Stage& stage) {
    ResetWidgetData();
    runningUserConversation->PopulateWidgetData(widgetData);
    stage.PopulateWidgetData(widgetData);
    if (const std::string address = stage.GetBackgroundImageAddress(); !address.empty())
        widgetData["background_image_address"] = address;
}

void ConversationOverlayController::ResetWidgetData() {
    widgetData["background_image_address"] = nullptr;
    widgetData["has_choices"] = false;
    widgetData["choice_list"] = ListRef();
    ShowButtons(false);
}

void ConversationOverlayController::ShowButtons(bool shown) {
    widgetData["are_buttons_visible"] = shown && runningUserConversation && !isCompleting;
    SetDirty();
}

void ConversationOverlayController::OnChooseChoice(const ListRef& params) {
    if (runningUserConversation && !isCompleting)
        CompleteConversation(params);
}

void ConversationOverlayController::CompleteConversation(const ListRef& params) {
    isCompleting = true;
    ShowButtons(false);
    // Checks whether this conversation is still running when `complete` or `cancel` is called. It may have been removed
    // in the meantime.
    const auto isStillRunning = [this, completingConversation = runningUserConversation] {
        return !IsDestroyed() && runningUserConversation == completingConversation;
    };
    const auto complete = [this, isStillRunning] {
        if (isStillRunning())
            EndConversation();
    };
    const auto cancel = [this, isStillRunning] {
        if (isStillRunning()) {
            isCompleting = false;
            ShowButtons(true);
        }
    };
    const bool hasThrown = !RunAndLogErrors(
        this, [&] { runningUserConversation->PreComplete(this, params, {this, complete}, {this, cancel}); });
    if (hasThrown)
        cancel();
}

// Playing the voice

void ConversationOverlayController::StartVoice() {
    const Ref<Stage> stage = CurrentStage();
    AudioController* audio = AudioController::TryInstance();
    // In the server's data, this flag has the opposite meaning of its name.
    const bool hasVoice = stage && stage->IsAudioDisabled();
    if (!hasVoice || !audio)
        return;
    voice = stage->GetAudioAsset().empty() ? "dialog.generic.male" : stage->GetAudioAsset();
    audio->PlayEvent(voice, /*looping=*/true);
}

void ConversationOverlayController::StopVoice() {
    const std::string playingVoice = std::exchange(voice, {});
    if (AudioController* audio = AudioController::TryInstance(); audio && !playingVoice.empty())
        audio->StopEvent(playingVoice);
}

void ConversationOverlayController::Describe(Fields<ConversationOverlayController>& fields) {
    using Self = ConversationOverlayController;
    fields.Inherit<GenericWidgetPopulator>()
        .Add("canvas", &Self::canvas)
        .Add("left", &Self::elementLeft)
        .Add("right", &Self::elementRight)
        .Add("background", &Self::background)
        .Add("shade", &Self::shade)
        .Add("bubbleArea", &Self::narrativeCanvasRectTransform)
        .Add("bubbleNeighbours", &Self::bubbleNeighbourRectTransforms)
        .Add("backgroundFadeTime", &Self::backgroundFadeTime);
}

const Registration conversationOverlayController([](TypeRegistry& types) {
    types.Add<ConversationOverlayController>().Method("OnConversationClicked",
                                                      &ConversationOverlayController::OnConversationClicked);
});

} // namespace Pellory
