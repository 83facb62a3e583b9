#pragma once

#include "engine/scene/component.h"
#include "engine/tween/sequence.h"

namespace Engine {
class CanvasGroup;
}

namespace Pellory {

class RewardFlippingCardController;

/// The flight of one card: it rises out of the chest, moves to its cell, turns over there and shows the cell's content.
class MultiRewardCardAnimator final : public Component {
public:
    /// Hides the card and the content until the flight. The parent is what moves.
    void Setup(Handle<SceneNode> cardParent, Handle<CanvasGroup> cellContent);
    /// From a position in the space of another node.
    Sequence PlayAnimation(Vector3 startPosition, const SceneNode& startPositionSpace, float delay);
    void SnapToFinish();

    static void Describe(Fields<MultiRewardCardAnimator>& fields);
    static void Wire(MultiRewardCardAnimator& card);

private:
    void Land();

    Handle<RewardFlippingCardController> flippingCardController;
    Vector3 targetPosition;
    Vector3 fadeInTargetPositionOffset{0, 20, 0};
    Vector3 targetScale{35, 35, 35};
    Vector3 fadeInStartScale;
    Vector3 fadeInTargetScale{25, 25, 25};
    float fadeInCardDuration = 0.25f;
    float moveDuration = 0.5f;
    float flipDuration = 0.5f;
    float fadeInContentDuration = 0.25f;

    Handle<SceneNode> flippingCardParent;
    Handle<CanvasGroup> content;
};

} // namespace Pellory
