/*
 * Moves a reward card from its start point to its cell, turns it over and reveals the cell's
 * content. `Setup` must come first, because it stores the card's node and the content that the
 * other methods use. `PlayAnimation` then runs the flight and ends in `Land`, while `SnapToFinish`
 * goes straight to the final state.
 */
#include "game/inventory/scene/multi_reward_card_animator.h"

#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "game/inventory/scene/reward_flipping_card_controller.h"
#include "runtime/fields.h"

namespace Pellory {

void MultiRewardCardAnimator::Setup(Handle<SceneNode> cardParent, Handle<CanvasGroup> cellContent) {
    flippingCardParent = std::move(cardParent);
    content = std::move(cellContent);
    content->SetAlpha(0);
    // Transparent content could still catch taps, so raycasts are turned off as well.
    content->SetBlocksRaycasts(false);
    Node().SetActive(false);
}

Sequence MultiRewardCardAnimator::PlayAnimation(Vector3 startPosition, const SceneNode& startPositionSpace,
                                                float delay) {
    SceneNode& card = *flippingCardParent;
    Node().SetActive(true);
    card.SetPosition(startPositionSpace.LocalToWorld().MapPoint(startPosition));
    card.SetLocalScale(fadeInStartScale);
    flippingCardController->SetAlpha(0);

    // Read only after `SetPosition`, which takes a world position. The local position it yields is
    // the base for the rise, since the tweens work in local space.
    const Vector3 risen = card.LocalPosition() + fadeInTargetPositionOffset;
    // With the default durations, the card rises for 0.5 seconds and flies for 0.5, so it lands 1
    // second after the delay.
    return Tweens::NewSequence()
        .AppendInterval(delay)
        .Append(Tweens::Scale(card, fadeInTargetScale, fadeInCardDuration))
        .Join(Tweens::MoveLocal(card, risen, moveDuration))
        .Join(Tweens::Between(0, 1, fadeInCardDuration,
                              {flippingCardController, &RewardFlippingCardController::SetAlpha}))
        .Append(Tweens::Scale(card, targetScale, moveDuration))
        .Join(Tweens::MoveLocal(card, targetPosition, moveDuration).OnComplete({this, &MultiRewardCardAnimator::Land}));
}

// The content reacts to taps at once, but its fade waits for the flip. By default it is fully
// visible 0.5 + 0.25 = 0.75 seconds after landing. This fade isn't part of the sequence that
// `PlayAnimation` returns. `flipDuration` isn't passed to `Flip`, so it has to match the length of
// that animation.
void MultiRewardCardAnimator::Land() {
    flippingCardController->Flip();
    content->SetBlocksRaycasts(true);
    Tweens::Fade(*content, 1, fadeInContentDuration).WithDelay(flipDuration);
}

void MultiRewardCardAnimator::SnapToFinish() {
    Node().SetActive(true);
    content->SetAlpha(1);
    content->SetBlocksRaycasts(true);
    // The card still turns over with an animation.
    flippingCardController->Flip();
    flippingCardController->SetAlpha(1);
    flippingCardParent->SetLocalScale(targetScale);
    flippingCardParent->SetLocalPosition(targetPosition);
}

void MultiRewardCardAnimator::Describe(Fields<MultiRewardCardAnimator>& fields) {
    using Self = MultiRewardCardAnimator;
    // The card's parent and the content have no keys, because `Setup` supplies them.
    fields.Add("card", &Self::flippingCardController)
        .Add("targetPosition", &Self::targetPosition)
        .Add("fadeInTargetPositionOffset", &Self::fadeInTargetPositionOffset)
        .Add("targetScale", &Self::targetScale)
        .Add("fadeInStartScale", &Self::fadeInStartScale)
        .Add("fadeInTargetScale", &Self::fadeInTargetScale)
        .Add("fadeInCardDuration", &Self::fadeInCardDuration)
        .Add("moveDuration", &Self::moveDuration)
        .Add("flipDuration", &Self::flipDuration)
        .Add("fadeInContentDuration", &Self::fadeInContentDuration);
}

void MultiRewardCardAnimator::Wire(MultiRewardCardAnimator& card) {
    if (!card.flippingCardController)
        card.flippingCardController = card.GetComponentInChildren<RewardFlippingCardController>(Inactive::Include);
}

const Registration multiRewardCardAnimator([](TypeRegistry& types) {
    types.Add<MultiRewardCardAnimator>().Wire(&MultiRewardCardAnimator::Wire);
});

} // namespace Pellory
