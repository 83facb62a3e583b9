#pragma once

#include "engine/tween/sequence.h"
#include "game/story/model/conversations/conversation_adapter.h"
#include "game/story/scene/conversation_element_controller.h"
#include "observation/observable_object.h"
#include "ui/widgets/generic_widget_populator.h"

namespace Engine {
class Canvas;
class CanvasGroup;
} // namespace Engine

namespace Pellory {

/// Plays the conversations that wait in the store, one after the other. They are shown over the current screen. The
/// node is active only while there is something to show.
class ConversationOverlayController final : public GenericWidgetPopulator {
public:
    /// Shows the rest of the message. If it is already complete, and the player has nothing to choose, goes on with the
    /// conversation. Runs when the player taps the screen outside of the choices.
    void OnConversationClicked();
    void AdvanceStage();

    /// Prevents further conversations from beginning, until `ResumeConversation` has been called as often as this
    /// function.
    void PauseConversation() { ++numberOfPauses; }
    void ResumeConversation();
    /// Some conversations can only begin while their category is active. This function activates a category. "NONE"
    /// becomes active by itself when no screen is open and the player is idle.
    void AddActiveTriggerCategory(Conversation::TriggerCategory category);
    void RemoveActiveTriggerCategory(Conversation::TriggerCategory category);

    static void Describe(Fields<ConversationOverlayController>& fields);

    /// True from a conversation's first message until the conversation has ended.
    ObservableObject<bool> isConversationRunning;

protected:
    void OnStart() override { StartPopulating(); }
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void OnDisable() override { StopVoice(); }

private:
    using ConversationRef = Ref<AbstractConversationInstanceAdapter>;
    using Stage = AbstractConversationStageAdapter;
    using Character = Stage::Character;
    using Position = Stage::Position;
    using Element = ConversationElementController;

    Element& ElementOn(Position side) const { return side == Position::Left ? *elementLeft : *elementRight; }
    /// Returns the current message. Null if no conversation is being played, or if its last message is over.
    Ref<Stage> CurrentStage() const;

    void OnUserConversationsUpdated();
    void HoldConversationsUntilIdle();
    Routine AllowConversationsWhenIdle();
    void ChooseConversation();
    Routine StartConversation();
    void PreloadConversationElements();
    void EndConversation();
    void SetConversationRunning(bool isRunning);
    /// Removes the running conversation, because it can't be shown. If it stayed, the player couldn't go on with the
    /// game.
    void DropConversation();

    /// Shows the current message. If that fails, for example because this version of the game doesn't support it, the
    /// conversation is removed.
    void UpdateStage();
    void ShowStage(const Ref<Stage>& stage);
    void AppendSpeakerTweens(const Ref<Stage>& stage);
    void PopulateStage(const Stage& stage);
    void ResetWidgetData();
    void ShowButtons(bool shown);

    void OnChooseChoice(const ListRef& params);
    void CompleteConversation(const ListRef& params);

    /// Lets the characters on these sides leave. If no other conversation follows, also hides the overlay.
    void PlayOutroAnimation(const std::vector<Position>& leaving);
    void Clean();

    void StartVoice();
    void StopVoice();

    Handle<Canvas> canvas;
    Handle<Element> elementLeft;
    Handle<Element> elementRight;
    /// The picture behind the characters.
    Handle<CanvasGroup> background;
    /// The shade behind the speech bubbles.
    Handle<CanvasGroup> shade;
    Handle<RectTransform> narrativeCanvasRectTransform;
    std::vector<Handle<RectTransform>> bubbleNeighbourRectTransforms;
    float backgroundFadeTime = 0.25f;

    ConversationRef runningUserConversation;
    int stageIndex = 0;
    /// Whether the conversation is about to end, but first has to do something, such as a call to the server.
    bool isCompleting = false;
    Ref<RunningRoutine> startRoutine;
    Sequence dialogAnimation;
    /// Waits until the player is idle. Then activates the category "NONE", so that its conversations can begin.
    Ref<RunningRoutine> idleRoutine;
    /// The sound event of the voice that is playing now. Empty if there is none.
    std::string voice;
    int numberOfPauses = 0;
    Element::Templates templates;
    int loadsInProgress = 0;
    AbstractConversationInstanceAdapter::Categories activeTriggerCategories;
};

} // namespace Pellory
