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

/// Plays the conversations that wait in the store over whatever is on the screen, one after the other. Its node is
/// active for as long as it has something to show.
class ConversationOverlayController final : public GenericWidgetPopulator {
public:
    /// The player has tapped beside the choices.
    void OnConversationClicked();
    void AdvanceStage();

    /// While it is paused no other conversation begins. Every pause needs a call of `ResumeConversation`.
    void PauseConversation() { ++numberOfPauses; }
    void ResumeConversation();
    /// Manual conversations play only while their category is active. "NONE" becomes active once everything has closed
    /// and the player rests.
    void AddActiveTriggerCategory(Conversation::TriggerCategory category);
    void RemoveActiveTriggerCategory(Conversation::TriggerCategory category);

    static void Describe(Fields<ConversationOverlayController>& fields);

    /// From a conversation's first message until it has ended.
    ObservableObject<bool> isConversationRunning;

protected:
    void OnStart() override { StartPopulating(); }
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void OnDisable() override { StopVoice(); }

private:
    using Conversing = Ref<AbstractConversationInstanceAdapter>;
    using Stage = AbstractConversationStageAdapter;
    using Character = Stage::Character;
    using Position = Stage::Position;
    using Element = ConversationElementController;

    Element& ElementOn(Position side) const { return side == Position::Left ? *elementLeft : *elementRight; }
    /// Null when none is being played, and past the last one.
    Ref<Stage> CurrentStage() const;

    void OnUserConversationsUpdated();
    void AwaitRest();
    Routine LookAround();
    void ChooseConversation();
    Routine StartConversation();
    void PreloadConversationElements();
    void EndConversation();
    void SetConversationRunning(bool isRunning);
    /// Without its end nothing would take the overlay away, and the player could do nothing else.
    void DropConversation();

    /// Shows the current message. A conversation that this version can't understand is dropped.
    void UpdateStage();
    void ShowStage(const Ref<Stage>& stage);
    void AppendConversationTweens(const Ref<Stage>& stage);
    void PopulateStage(const Stage& stage);
    void ResetWidgetData();
    void ShowButtons(bool shown);

    void OnChooseChoice(const ValueList& params);
    void CompleteConversation(const ValueList& params);

    /// Those sides are then free for others. Once nothing is left to play, the overlay goes.
    void PlayOutroAnimation(const std::vector<Position>& leaving);
    void Clean();

    void StartVoice();
    void StopVoice();

    Handle<Canvas> canvas;
    Handle<Element> elementLeft;
    Handle<Element> elementRight;
    /// The picture behind the characters.
    Handle<CanvasGroup> background;
    /// What the bubbles stand out from. It stays while the speakers change.
    Handle<CanvasGroup> shade;
    Handle<RectTransform> narrativeCanvasRectTransform;
    std::vector<Handle<RectTransform>> bubbleNeighbourRectTransforms;
    float backgroundFadeTime = 0.25f;

    Conversing runningUserConversation;
    int stageIndex = 0;
    /// The running conversation does what it must before it can end, such as to ask the server.
    bool isCompleting = false;
    Ref<RunningRoutine> startRoutine;
    Sequence dialogSequence;
    /// From when no screen is open any more until the category "NONE" is active.
    Ref<RunningRoutine> lookAround;
    /// The sound that plays now.
    std::string voice;
    int numberOfPauses = 0;
    Element::Templates templates;
    int loadsInProgress = 0;
    AbstractConversationInstanceAdapter::Categories activeTriggerCategories;
};

} // namespace Pellory
