#pragma once

#include "engine/scene/component.h"
#include "engine/tween/sequence.h"

namespace Engine {
class CanvasGroup;
}

namespace Pellory {

class RewardFlippingCardController;

/// Animates one card when rewards are revealed. The card rises out of the chest, flies to its cell, turns over, and
/// then shows the cell's content.
class MultiRewardCardAnimator final : public Component {
public:
    /// Hides the card and the cell's content until the animation starts. `cardParent` is the node that the animation
    /// moves.
    void Setup(Handle<SceneNode> cardParent, Handle<CanvasGroup> cellContent);
    /// Starts the animation after `delay` seconds. The card flies from `startPosition`, which is relative to the node
    /// `startPositionSpace`.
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
