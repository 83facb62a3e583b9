#include "game/story/scene/conversation_bubble_actor.h"

#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "engine/layout/layout_rebuilder.h"
#include "engine/text/text.h"
#include "runtime/fields.h"

namespace Pellory {

void ConversationBubbleActor::Show() {
    root->SetAlpha(1);
    root->SetBlocksRaycasts(true);
}

void ConversationBubbleActor::Hide() {
    root->SetAlpha(0);
    root->SetBlocksRaycasts(false);
}

void ConversationBubbleActor::Clear() {
    characterName->SetText({});
    conversationMessage->SetText({});
}

void ConversationBubbleActor::SetTailFlip(bool flipped) {
    if (tail)
        tail->SetLocalScale({flipped ? -1.0f : 1.0f, 1, 1});
}

void ConversationBubbleActor::ForceRebuildLayout() {
    LayoutRebuilder::ForceRebuild(root->GetRectTransform());
}

void ConversationBubbleActor::SetAlignment(ConversationBubbleAlignment alignment, float areaHeight) {
    const int column = static_cast<int>(alignment) % 3;
    const int row = static_cast<int>(alignment) / 3;
    const Vector2 anchor{static_cast<float>(column) / 2, 1 - static_cast<float>(row) / 2};

    RectTransform& rect = root->GetRectTransform();
    const Vector2 size = rect.Size();
    const Vector2 halfPadding = padding / 2;
    // The parent is as wide as the screen, but has no height and lies at the bottom of the area. So in the upper two
    // rows, the bubble is above it with a negative inset from its top edge.
    float verticalInset = halfPadding.y;
    if (row == 0)
        verticalInset = halfPadding.y - areaHeight;
    else if (row == 1)
        verticalInset = -(areaHeight + size.y) / 2;
    // `halfPadding.x` is the gap beside the bubble plus three quarters of the bubble's width. In the middle column, the
    // bubble's centre is first put on the right edge. `SetAnchors` keeps its distance to the anchor, and so moves it to
    // the middle of the screen.
    const float gapAtSides = halfPadding.x - size.x * 0.75f;
    const float insetForCentreOnEdge = -size.x / 2;
    const float horizontalInset = column == 1 ? insetForCentreOnEdge : gapAtSides;
    rect.SetInsetAndSizeFromParentEdge(anchor.y > 0 ? RectEdge::Top : RectEdge::Bottom, verticalInset, size.y);
    rect.SetInsetAndSizeFromParentEdge(anchor.x > 0 ? RectEdge::Right : RectEdge::Left, horizontalInset, size.x);
    rect.SetAnchors(anchor, anchor);
}

void ConversationBubbleActor::Describe(Fields<ConversationBubbleActor>& fields) {
    using Self = ConversationBubbleActor;
    fields.Add("header", &Self::characterNameContainer)
        .Add("characterName", &Self::characterName)
        .Add("message", &Self::conversationMessage)
        .Add("tail", &Self::tail)
        .Add("root", &Self::root)
        .Add("padding", &Self::padding);
}

const Registration conversationBubbleActor([](TypeRegistry& types) { types.Add<ConversationBubbleActor>(); });

} // namespace Pellory
