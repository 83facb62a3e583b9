/*
 * Plays a short tween on a button in response to pointer events. The animation type decides which
 * event starts it: a press for the scale punch, a click for the jump. Both handlers lead to
 * `AnimateButton`, which can also be called directly and then ignores `isAnimated`.
 */
#include "game/common/ui/animations/button_animation_behaviour.h"

#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Pellory {

void ButtonAnimationBehaviour::OnPointerDown(const PointerEvent&) {
    if (isAnimated && animationType != UIAnimationType::MOVE_UP)
        AnimateButton();
}

void ButtonAnimationBehaviour::OnPointerClick(const PointerEvent&) {
    if (isAnimated && animationType == UIAnimationType::MOVE_UP)
        AnimateButton();
}

void ButtonAnimationBehaviour::AnimateButton() {
    SceneNode& node = animatedTransform ? *animatedTransform : Node();
    // Completes running tweens instead of just stopping them. Otherwise, a quick second click
    // would read a position in mid-jump below and make it the new landing place.
    Tweens::KillAllOf(node, Completing::Yes);
    if (animationType == UIAnimationType::MOVE_UP)
        Tweens::JumpLocal(node, node.LocalPosition(), jumpPower, numJumps, jumpDuration);
    else
        Tweens::PunchScale(node, Vector3::One() * scaleIncrease, scaleDuration, swingsPerSecond, elasticity);
}

void ButtonAnimationBehaviour::Describe(Fields<ButtonAnimationBehaviour>& fields) {
    using Self = ButtonAnimationBehaviour;
    // Some keys differ from their members, such as "vibrato" for `swingsPerSecond` and
    // "scaleFactor" for `scaleIncrease`.
    fields.Add("isAnimated", &Self::isAnimated)
        .Add("animationType", &Self::animationType)
        .Add("animatedTransform", &Self::animatedTransform)
        .Add("scaleDuration", &Self::scaleDuration)
        .Add("vibrato", &Self::swingsPerSecond)
        .Add("elasticity", &Self::elasticity)
        .Add("scaleFactor", &Self::scaleIncrease)
        .Add("jumpDuration", &Self::jumpDuration)
        .Add("jumpPower", &Self::jumpPower)
        .Add("numJumps", &Self::numJumps);
}

const Registration buttonAnimationBehaviour([](TypeRegistry& types) {
    types.Add<ButtonAnimationBehaviour>().Method("AnimateButton", &ButtonAnimationBehaviour::AnimateButton);
});

} // namespace Pellory
