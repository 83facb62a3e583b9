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

/// One side of the conversation overlay: its character, and the speech bubble in which that types its messages.
///
/// What moves is returned as a tween, which refers to nothing when there is nothing to move.
class ConversationElementController final : public Component {
public:
    using Stage = AbstractConversationStageAdapter;
    using Character = Stage::Character;
    /// What a conversation's characters and bubbles are copied from, by address. Null where a load has failed.
    using Templates = Dictionary<std::string, Ref<SceneNode>>;

    /// `neighbours` take room from the bubbles' `area` while they are shown.
    void Setup(const Handle<RectTransform>& area, const std::vector<Handle<RectTransform>>& neighbours);
    void Clean();

    /// Empty while nobody is there.
    const std::string& CharacterAsset() const { return currentCharacter.characterAsset; }
    /// Replaces another character.
    Tween DisplayConversationCharacter(const Character& character, const Templates& templates);
    Tween AnimateCharacterOntoScreen(bool in);
    /// To where it speaks, or to where it listens.
    Tween AnimateCharacterBringToFront(bool in);
    Tween AnimateSpeechBubbleShrinkOrGrow(bool grow);

    /// Gives the bubble a new message, of which nothing is shown yet.
    void DisplayConversationBubble(const Stage& stage, const std::string& speaker, const Templates& templates);
    void StartTextAnimation();
    /// Shows the rest at once.
    void FinishTextAnimation();
    bool AnimationFinished() const { return isFullAnimationCompleted; }

    static void Describe(Fields<ConversationElementController>& fields);

    /// Its voice falls silent at the end, and for the pause after a punctuation mark.
    Event<> textAnimationStarted;
    Event<> textAnimationFinished;

private:
    void OnUpdate() override;

    void Idle();
    void UseBubble(const std::string& address, const Templates& templates);
    void DropBubble();
    float AvailableHeight() const;
    float TimeUntilNext() const;
    void TypeNextCharacter();
    void SetSpeaking(bool speaking);

    Ref<SceneNode> defaultConversationBubbleActorPrefab;
    Ref<ActorContentSettings> actorContentSettings;
    Handle<SceneNode> characterPositionTransform;
    Handle<RectTransform> bubbleContainer;
    Handle<SceneNode> characterLookAt;
    Handle<SceneNode> characterOffScreen;
    Handle<SceneNode> characterOnScreenSpeaking;
    Handle<SceneNode> characterOnScreenNotSpeaking;
    float nonpunctuationWaitTime = 0.004f;
    float periodWaitTime = 0.05f;
    float commaWaitTime = 0.04f;
    float exclamationWaitTime = 0.05f;
    float questionMarkWaitTime = 0.05f;
    float characterShrinkTime = 0.1f;
    float speechAnimationTime = 0.2f;
    float characterFadeTime = 0.25f;
    float characterTurnTime = 0.1f;
    bool flipBubbleTail = false;

    Handle<RectTransform> parentRectTransform;
    std::vector<Handle<RectTransform>> neighbourRectTransforms;

    ConversationTracker tracker;
    Character currentCharacter;
    Handle<ConversationCloseupActor> currentConversationCloseupActor;
    /// It stands where it speaks.
    bool currentlyActive = false;

    Handle<ConversationBubbleActor> defaultConversationBubbleActor;
    Handle<ConversationBubbleActor> currentConversationBubbleActor;
    std::string currentBubbleAddress;
    bool bubbleIsVisible = false;

    /// Without its markup.
    std::u16string parsedMessage;
    int currentMessageIndex = 0;
    float timePassedSinceLastCharacter = 0;
    bool isTextAnimationDisabled = false;
    bool isFullAnimationCompleted = true;
    bool shouldRunTextAnimation = false;
    bool isSpeaking = false;
};

} // namespace Pellory
