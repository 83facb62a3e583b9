#include "game/story/scene/conversation_element_controller.h"

#include "engine/canvas/rect_transform.h"
#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "engine/text/text.h"
#include "engine/tween/tweens.h"
#include "foundation/ui/transform_extension.h"
#include "foundation/utility/quillon_formatter.h"
#include "game/common/characters/actor_content_settings.h"
#include "game/common/characters/conversation_closeup_actor.h"
#include "game/core/records/player_text.h"
#include "game/core/stores/user_store.h"
#include "game/groups/model/group_service.h"
#include "game/story/scene/conversation_bubble_actor.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Returns the player's name for messages. It is escaped, because messages are rich text and a name must not add tags
/// to them.
std::string PlayerName() {
    const UserStore* users = UserStore::TryInstance();
    const Ref<User> player = users ? users->GetGameUser() : nullptr;
    if (!player)
        return {};
    const std::string tag = GroupService::GetGroupTag().value_or("");
    return PlayerText::Escape(UserExtension::FormatUsername(player->username, tag));
}

/// Adds a copy of the loaded node to `parent`, and returns its component `T`. Null if the node is missing or has no
/// such component.
template <class T>
Handle<T> CopyTemplate(const ConversationElementController::Templates& templates, const std::string& address,
                       SceneNode& parent) {
    const Ref<SceneNode> original = templates.Get(address);
    return original && original->GetComponent<T>() ? Instantiate(*original, &parent)->template GetComponent<T>()
                                                   : nullptr;
}

} // namespace

void ConversationElementController::Setup(const Handle<RectTransform>& area,
                                          const std::vector<Handle<RectTransform>>& elementsBelow) {
    parentRectTransform = area;
    elementsBelowBubble = elementsBelow; // The bubble leaves room for them, for example for the buttons.
    defaultConversationBubbleActor = Instantiate(*defaultConversationBubbleActorPrefab, &bubbleContainer->Node())
                                         ->GetComponent<ConversationBubbleActor>();
    defaultConversationBubbleActor->SetTailFlip(flipBubbleTail);
    // Begins with nobody on the screen, and with a hidden bubble.
    Clean();
}

void ConversationElementController::Clean() {
    isTyping = hasHiddenText = isSpeaking = isAtSpeakingPlace = bubbleIsVisible = false;
    DropBubble();
    bubbleContainer->Node().SetLocalScale(Vector3::Zero());
    characterPositionTransform->SetLocalPosition(offScreenPlace->LocalPosition());
    characterPositionTransform->SetLocalRotation(offScreenPlace->LocalRotation());
    characterPositionTransform->SetLocalScale(offScreenPlace->LocalScale());
    if (currentConversationCloseupActor)
        currentConversationCloseupActor->Node().Destroy();
    currentConversationCloseupActor = nullptr;
    currentCharacter = {};
    gestures.Clean();
}

// Showing and moving the character

Tween ConversationElementController::DisplayConversationCharacter(const Character& character,
                                                                  const Templates& templates) {
    Sequence actorChange;
    if (currentConversationCloseupActor && currentCharacter.characterAsset != character.characterAsset) {
        const auto destroyActor = [actor = currentConversationCloseupActor] { actor->Node().Destroy(); };
        actorChange = Tweens::NewSequence().Append(AnimateCharacterOffScreen()).AppendCallback({this, destroyActor});
        currentConversationCloseupActor = nullptr;
    }
    if (!currentConversationCloseupActor && templates.Get(character.characterAsset)) {
        const auto createActor = [this, templates, asset = character.characterAsset] {
            SceneNode& characterNode = *characterPositionTransform;
            currentConversationCloseupActor = CopyTemplate<ConversationCloseupActor>(templates, asset, characterNode);
            if (!currentConversationCloseupActor)
                return;
            currentConversationCloseupActor->Initialize(actorContentSettings);
            TransformExtension::RecursiveSetLayer(currentConversationCloseupActor->Node(), characterNode.Layer());
            characterNode.SetLocalPosition(offScreenPlace->LocalPosition());
        };
        if (!actorChange)
            actorChange = Tweens::NewSequence();
        actorChange = actorChange.AppendCallback({this, createActor});
        // The new character begins off the screen, so the next animation must move it.
        isAtSpeakingPlace = false;
    }
    // This happens now, and not in the returned animation. The mood is a JSON list that says when the character shows
    // which animation or expression.
    gestures.PopulateTriggers(character.characterMood);
    currentCharacter = character;
    return actorChange;
}

Tween ConversationElementController::AnimateCharacterOntoScreen(bool enters) {
    const SceneNode& target = enters ? *speakingPlace : *offScreenPlace;
    SceneNode& characterNode = *characterPositionTransform;
    const bool wasAtSpeakingPlace = std::exchange(isAtSpeakingPlace, enters);
    // `wasAtSpeakingPlace` is about the last movement, which may not have begun yet. If it is false, the character may
    // be off the screen or at the place for listening.
    const bool isAtTarget = (characterNode.LocalPosition() - target.LocalPosition()).SqrMagnitude() < 1e-10f;
    if (wasAtSpeakingPlace == enters && isAtTarget)
        return {};
    // The character looks where they walk. If they enter, they turn to `characterLookAt` at the end.
    const Sequence move = Tweens::NewSequence()
                              .Append(Tweens::LookAt(characterNode, target.Position(), characterTurnTime))
                              .Join(Tweens::MoveLocal(characterNode, target.LocalPosition(), characterWalkTime))
                              .InsertCallback(0, {this, &ConversationElementController::EndGesture});
    if (enters)
        move.Insert(characterWalkTime - characterTurnTime,
                    Tweens::LookAt(characterNode, characterLookAt->Position(), characterTurnTime));
    return move;
}

Tween ConversationElementController::AnimateCharacterBringToFront(bool stepsForward) {
    const bool wasAtSpeakingPlace = std::exchange(isAtSpeakingPlace, stepsForward);
    if (wasAtSpeakingPlace == stepsForward)
        return {};
    // The message of a character who steps back isn't typed any further.
    if (!stepsForward)
        isTyping = false;
    const SceneNode& target = stepsForward ? *speakingPlace : *listeningPlace;
    SceneNode& characterNode = *characterPositionTransform;
    const Tween move = Tweens::MoveLocal(characterNode, target.LocalPosition(), characterStepTime)
                           .OnStart({this, &ConversationElementController::EndGesture});
    if (!stepsForward)
        return move;
    return Tweens::NewSequence()
        .Append(move.WithEase(Ease::InOutBack))
        .Append(Tweens::LookAt(characterNode, characterLookAt->Position(), characterTurnTime));
}

void ConversationElementController::EndGesture() {
    if (currentConversationCloseupActor)
        currentConversationCloseupActor->SetDefaultAnimation();
}

// Showing the speech bubble

Tween ConversationElementController::AnimateSpeechBubbleShrinkOrGrow(bool grow) {
    const bool wasVisible = std::exchange(bubbleIsVisible, grow);
    const bool isAlreadyHidden = !grow && !wasVisible;
    if (isAlreadyHidden)
        return {};
    const Tween change =
        Tweens::Scale(bubbleContainer->Node(), grow ? 1 : 0, speechAnimationTime).WithEase(Ease::OutExpo);
    return grow ? change : change.OnComplete({currentConversationBubbleActor, &ConversationBubbleActor::Hide});
}

void ConversationElementController::UseBubble(const std::string& address, const Templates& templates) {
    if (currentConversationBubbleActor && currentBubbleAddress == address)
        return;
    DropBubble();
    currentBubbleAddress = address;
    currentConversationBubbleActor = CopyTemplate<ConversationBubbleActor>(templates, address, bubbleContainer->Node());
    if (currentConversationBubbleActor)
        currentConversationBubbleActor->SetTailFlip(flipBubbleTail);
    else
        currentConversationBubbleActor = defaultConversationBubbleActor;
}

void ConversationElementController::DropBubble() {
    defaultConversationBubbleActor->Clear();
    defaultConversationBubbleActor->Hide();
    if (currentConversationBubbleActor && currentConversationBubbleActor != defaultConversationBubbleActor)
        currentConversationBubbleActor->Node().Destroy();
    currentConversationBubbleActor = nullptr;
}

void ConversationElementController::DisplayConversationBubble(const Stage& stage, const std::string& speaker,
                                                              const Templates& templates) {
    UseBubble(stage.GetBubblePrefabAddress(), templates);
    ConversationBubbleActor& bubble = *currentConversationBubbleActor;
    bubble.Show();
    bubble.SetHeaderEnabled(!stage.IsHeaderDisabled() && !speaker.empty());
    bubble.characterName->SetText(speaker);
    Text& messageLabel = *bubble.conversationMessage;
    const std::string textWithPlayerName =
        QuillonFormatter::QuillFormat({{"username", PlayerName()}}, stage.GetBubbleMessage());
    messageLabel.SetText(textWithPlayerName);
    messageLabel.SetMaxVisibleCharacters(0);
    // Calculate the layout before aligning the bubble, because the bubble's position depends on its height.
    bubble.ForceRebuildLayout();
    bubble.SetAlignment(stage.GetBubbleAlignment(), AvailableHeight());
    showsMessageAtOnce = stage.IsTextAnimationDisabled();
    // Resets the state, because the previous message may have been interrupted.
    isTyping = isSpeaking = false;
    hasHiddenText = true;
}

float ConversationElementController::AvailableHeight() const {
    float height = parentRectTransform->Height();
    for (const Handle<RectTransform>& element : elementsBelowBubble) {
        if (element->Node().IsActiveInHierarchy())
            height -= element->Height();
    }
    return height;
}

// Showing the message letter by letter

void ConversationElementController::StartTextAnimation() {
    const Text& messageLabel = *currentConversationBubbleActor->conversationMessage;
    // Shaping a text also removes its markup. `SetMaxVisibleCharacters` counts the same units.
    parsedMessage = messageLabel.Shape(messageLabel.GetText())->Units();
    visibleCharacterCount = 0;
    timePassedSinceLastCharacter = 0;
    isTyping = true;
    gestures.Start(currentConversationCloseupActor);
    SetSpeaking(true);
    if (parsedMessage.empty() || showsMessageAtOnce)
        FinishTextAnimation();
}

void ConversationElementController::OnUpdate() {
    if (!isTyping)
        return;
    timePassedSinceLastCharacter += Time::DeltaTime();
    const bool isAfterPunctuation = WaitAfterLastCharacter() > nonpunctuationWaitTime;
    if (timePassedSinceLastCharacter >= WaitAfterLastCharacter())
        TypeNextCharacter();
    else if (isAfterPunctuation)
        SetSpeaking(false);
}

float ConversationElementController::WaitAfterLastCharacter() const {
    // The speaker pauses after a punctuation mark.
    const char16_t lastCharacter = visibleCharacterCount > 0 ? parsedMessage[visibleCharacterCount - 1] : u' ';
    switch (lastCharacter) {
    case u'!': return exclamationWaitTime;
    case u',': return commaWaitTime;
    case u'.': return periodWaitTime;
    case u'?': return questionMarkWaitTime;
    default: return nonpunctuationWaitTime;
    }
}

void ConversationElementController::TypeNextCharacter() {
    SetSpeaking(true);
    ++visibleCharacterCount;
    timePassedSinceLastCharacter = 0;
    currentConversationBubbleActor->conversationMessage->SetMaxVisibleCharacters(visibleCharacterCount);
    gestures.Update(currentConversationCloseupActor, visibleCharacterCount);
    if (visibleCharacterCount == std::ssize(parsedMessage))
        FinishTextAnimation();
}

void ConversationElementController::FinishTextAnimation() {
    // The message may already be complete, because some messages are shown at once.
    if (!hasHiddenText)
        return;
    hasHiddenText = false;
    isTyping = false;
    currentConversationBubbleActor->conversationMessage->SetMaxVisibleCharacters(INT32_MAX);
    gestures.Finish(currentConversationCloseupActor);
    SetSpeaking(false);
}

void ConversationElementController::SetSpeaking(bool speaking) {
    if (speaking == isSpeaking)
        return;
    isSpeaking = speaking;
    if (speaking)
        speakingStarted.InvokeAndLogErrors();
    else
        speakingStopped.InvokeAndLogErrors();
}

void ConversationElementController::Describe(Fields<ConversationElementController>& fields) {
    using Self = ConversationElementController;
    // Some names for data files differ from those of the members.
    fields.Add("defaultBubble", &Self::defaultConversationBubbleActorPrefab)
        .Add("actorContentSettings", &Self::actorContentSettings)
        .Add("character", &Self::characterPositionTransform)
        .Add("bubbles", &Self::bubbleContainer)
        .Add("lookAt", &Self::characterLookAt)
        .Add("offScreen", &Self::offScreenPlace)
        .Add("speaking", &Self::speakingPlace)
        .Add("notSpeaking", &Self::listeningPlace)
        .Add("flipBubbleTail", &Self::flipBubbleTail)
        .Add("nonpunctuationWaitTime", &Self::nonpunctuationWaitTime)
        .Add("periodWaitTime", &Self::periodWaitTime)
        .Add("commaWaitTime", &Self::commaWaitTime)
        .Add("exclamationWaitTime", &Self::exclamationWaitTime)
        .Add("questionMarkWaitTime", &Self::questionMarkWaitTime)
        .Add("characterShrinkTime", &Self::characterStepTime)
        .Add("speechAnimationTime", &Self::speechAnimationTime)
        .Add("characterFadeTime", &Self::characterWalkTime)
        .Add("characterTurnTime", &Self::characterTurnTime);
}

const Registration conversationElementController([](TypeRegistry& types) {
    types.Add<ConversationElementController>();
});

} // namespace Pellory
