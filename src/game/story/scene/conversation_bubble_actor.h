#pragma once

#include "engine/scene/component.h"
#include "game/story/model/conversations/conversation_stage_adapter.h"

namespace Engine {
class CanvasGroup;
class Text;
} // namespace Engine

namespace Pellory {

/// A speech bubble. Its parent is a rectangle without a height at the foot of the area that bubbles may fill.
class ConversationBubbleActor final : public Component {
public:
    void Show();
    void Hide();
    void Clear();

    void SetTailFlip(bool flipped);
    void SetHeaderEnabled(bool enabled) { characterNameContainer->SetActive(enabled); }

    void ForceRebuildLayout();
    /// Goes to one of the nine places of an area with that height, at the height that it has now.
    void SetAlignment(ConversationBubbleAlignment alignment, float areaHeight);

    static void Describe(Fields<ConversationBubbleActor>& fields);

    Handle<Text> characterName;
    Handle<Text> conversationMessage;

private:
    Handle<SceneNode> characterNameContainer;
    /// May be missing.
    Handle<SceneNode> tail;
    Handle<CanvasGroup> root;
    Vector2 padding;
};

} // namespace Pellory
