#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "game/story/model/conversations/conversation_stage_adapter.h"
#include "game/story/scene/conversation_tracker.h"
#include "runtime/event.h"

namespace Engine {
class RectTransform;
}

namespace Pellory {

class ActorContentSettings;
class ConversationBubbleActor;

/// One side of the conversation overlay. It has a character, and a speech bubble in which the character's messages are
/// typed.
///
/// Functions that animate something return a tween. The tween is empty if there is nothing to animate.
class ConversationElementController final : public Component {
public:
    using Stage = AbstractConversationStageAdapter;
    using Character = Stage::Character;
    /// Maps the addresses of characters and speech bubbles to the loaded nodes from which they are copied. Null if a
    /// node couldn't be loaded.
    using Templates = Dictionary<std::string, Ref<SceneNode>>;

    /// Sets the area for speech bubbles. While the `elementsBelow` are active, the area is smaller by their height.
    void Setup(const Handle<RectTransform>& area, const std::vector<Handle<RectTransform>>& elementsBelow);
    void Clean();

    /// The address of the last character that `DisplayConversationCharacter` has received, who may have left the screen
    /// already. Empty after `Clean`.
    const std::string& CharacterAsset() const { return currentCharacter.characterAsset; }
    /// Prepares a character for this side of the screen. If another character is there, that one leaves first.
    Tween DisplayConversationCharacter(const Character& character, const Templates& templates);
    /// Moves the character to the position for speaking, or off the screen if `enters` is false.
    Tween AnimateCharacterOntoScreen(bool enters);
    Tween AnimateCharacterOffScreen() { return AnimateCharacterOntoScreen(/*enters=*/false); }
    /// Moves the character to the position for speaking. If `stepsForward` is false, moves a character who stands there
    /// to the position for listening.
    Tween AnimateCharacterBringToFront(bool stepsForward);
    Tween AnimateCharacterStepBack() { return AnimateCharacterBringToFront(/*stepsForward=*/false); }
    Tween AnimateSpeechBubbleShrinkOrGrow(bool grow);

    /// Puts a new message into the speech bubble. The text is still invisible until `StartTextAnimation`.
    void DisplayConversationBubble(const Stage& stage, const std::string& speaker, const Templates& templates);
    void StartTextAnimation();
    /// Shows the rest of the message at once.
    void FinishTextAnimation();
    bool AnimationFinished() const { return !hasHiddenText; }

    static void Describe(Fields<ConversationElementController>& fields);

    /// Invoked when the character begins to speak. The next event is invoked when the character stops, even if this is
    /// only the pause after a punctuation mark.
    Event<> speakingStarted;
    Event<> speakingStopped;

private:
    void OnUpdate() override;

    void EndGesture();
    void UseBubble(const std::string& address, const Templates& templates);
    void DropBubble();
    float AvailableHeight() const;
    float WaitAfterLastCharacter() const;
    void TypeNextCharacter();
    void SetSpeaking(bool speaking);

    Ref<SceneNode> defaultConversationBubbleActorPrefab;
    Ref<ActorContentSettings> actorContentSettings;
    Handle<SceneNode> characterPositionTransform;
    Handle<RectTransform> bubbleContainer;
    Handle<SceneNode> characterLookAt;
    Handle<SceneNode> offScreenPlace;
    Handle<SceneNode> speakingPlace;
    Handle<SceneNode> listeningPlace;
    float nonpunctuationWaitTime = 0.004f;
    float periodWaitTime = 0.05f;
    float commaWaitTime = 0.04f;
    float exclamationWaitTime = 0.05f;
    float questionMarkWaitTime = 0.05f;
    float characterStepTime = 0.1f;
    float speechAnimationTime = 0.2f;
    float characterWalkTime = 0.25f;
    float characterTurnTime = 0.1f;
    bool flipBubbleTail = false;

    Handle<RectTransform> parentRectTransform;
    std::vector<Handle<RectTransform>> elementsBelowBubble;

    /// The animations and expressions that the character shows during the message.
    ConversationTracker gestures;
    Character currentCharacter;
    Handle<ConversationCloseupActor> currentConversationCloseupActor;
    /// Whether the character's last movement leads to the position for speaking. It may not have begun yet.
    bool isAtSpeakingPlace = false;

    Handle<ConversationBubbleActor> defaultConversationBubbleActor;
    Handle<ConversationBubbleActor> currentConversationBubbleActor;
    std::string currentBubbleAddress;
    bool bubbleIsVisible = false;

    /// The message without its markup.
    std::u16string parsedMessage;
    int visibleCharacterCount = 0;
    float timePassedSinceLastCharacter = 0;
    bool showsMessageAtOnce = false;
    /// Whether a part of the message is still invisible.
    bool hasHiddenText = false;
    bool isTyping = false;
    bool isSpeaking = false;
};

} // namespace Pellory
