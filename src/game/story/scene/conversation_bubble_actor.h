#pragma once

#include "engine/scene/component.h"
#include "game/story/model/conversations/conversation_stage_adapter.h"

namespace Engine {
class CanvasGroup;
class Text;
} // namespace Engine

namespace Pellory {

/// A speech bubble. Its parent must be a rectangle without height, at the bottom of the area that bubbles may fill.
class ConversationBubbleActor final : public Component {
public:
    void Show();
    void Hide();
    void Clear();

    void SetTailFlip(bool flipped);
    void SetHeaderEnabled(bool enabled) { characterNameContainer->SetActive(enabled); }

    void ForceRebuildLayout();
    /// Moves the bubble to one of nine positions in an area of this height. Must be called again after the bubble's own
    /// height has changed.
    void SetAlignment(ConversationBubbleAlignment alignment, float areaHeight);

    static void Describe(Fields<ConversationBubbleActor>& fields);

    Handle<Text> characterName;
    Handle<Text> conversationMessage;

private:
    Handle<SceneNode> characterNameContainer;
    /// The tail that points at the speaker. Null if the bubble has none.
    Handle<SceneNode> tail;
    Handle<CanvasGroup> root;
    Vector2 padding;
};

} // namespace Pellory
