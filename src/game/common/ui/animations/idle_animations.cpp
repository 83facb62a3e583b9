/*
 * Runs two decorative animations that start with their component and repeat forever. The shaking
 * icon is one looped sequence of pauses and turns. The shine either sweeps in a looped sequence of
 * its own, or is started by the loop callback of a jumping picture, depending on `animationType`.
 * Both ways share `SweepShine`, which only knows where the sweep ends.
 */
#include "game/common/ui/animations/idle_animations.h"

#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Pellory {

// One pass takes two pauses and three and a half turns. With an `intervalTime` of 1 and a
// `rotationDuration` of 0.2, that is 1 + 3 * 0.2 + 0.1 + 1 = 2.7 seconds. The pause at the end
// meets the one at the start of the next pass, so the icon rests for 2 seconds between shakes.
void ShakeIconAnimation::Play() {
    const auto turn = [this](Vector3 degrees, float seconds) {
        return Tweens::RotateLocal(*contentContainer, degrees, seconds).WithEase(easeCurve);
    };
    // Without this, a second call would leave two endless sequences turning the same node.
    wiggle.Kill();
    wiggle = Tweens::NewSequence()
                 .AppendInterval(intervalTime)
                 .Append(turn(shakeMaxRotation, rotationDuration))
                 .Append(turn(shakeMinRotation, rotationDuration))
                 .Append(turn(shakeMaxRotation, rotationDuration))
                 .Append(turn(/*degrees=*/{}, rotationDuration / 2))
                 .AppendInterval(intervalTime)
                 .WithLoops(Tween::forever)
                 .WithTarget(*this);
}

void ShakeIconAnimation::Describe(Fields<ShakeIconAnimation>& fields) {
    using Self = ShakeIconAnimation;
    fields.Add("contentContainer", &Self::contentContainer)
        .Add("shakeMaxRotation", &Self::shakeMaxRotation)
        .Add("shakeMinRotation", &Self::shakeMinRotation)
        .Add("intervalTime", &Self::intervalTime)
        .Add("rotationDuration", &Self::rotationDuration)
        .Add("easeCurve", &Self::easeCurve);
}

// The first sweep starts when the first jump pass ends, which is after 3 + 1 = 4 seconds with the
// default values. The next jump pass then begins without another delay, while the shine is still
// moving.
void ShineJumpAnimation::PlayShineJumpAnimation() {
    Tweens::JumpLocal(*jumpingNode, targetPosition, jumpPower, numJumps, duration)
        .WithEase(easeCurve)
        .WithDelay(intervalTime) // Only delays the start, in spite of the name.
        .WithLoops(Tween::forever, loopType)
        .OnLoop({this, [this] {
                     // The sweep starts from wherever the shine is. Without this step, every sweep
                     // after the first would begin at its own target and show no movement.
                     shineTransform->SetLocalPosition(shineInitialPosition);
                     SweepShine();
                 }});
}

// Unlike the jumping variant, this doesn't use `shineInitialPosition`. With `LoopType::Restart`,
// the loop itself takes the shine back to where it stood when the sequence began.
void ShineJumpAnimation::PlayShineAnimation() {
    shineSequence.Kill();
    shineSequence = Tweens::NewSequence()
                        .Append(SweepShine())
                        .AppendInterval(shineIntervalTime)
                        .WithLoops(Tween::forever, loopType);
}

void ShineJumpAnimation::Describe(Fields<ShineJumpAnimation>& fields) {
    using Self = ShineJumpAnimation;
    // The key of `jumpingNode` is "transformAnimation", so searching for the member's name doesn't
    // lead to the data that sets it.
    fields.Add("animationType", &Self::animationType)
        .Add("transformAnimation", &Self::jumpingNode)
        .Add("intervalTime", &Self::intervalTime)
        .Add("jumpPower", &Self::jumpPower)
        .Add("numJumps", &Self::numJumps)
        .Add("duration", &Self::duration)
        .Add("targetPosition", &Self::targetPosition)
        .Add("loopType", &Self::loopType)
        .Add("easeCurve", &Self::easeCurve)
        .Add("shineTransform", &Self::shineTransform)
        .Add("shineInitialPosition", &Self::shineInitialPosition)
        .Add("shineTargetPosition", &Self::shineTargetPosition)
        .Add("shineMoveDuration", &Self::shineMoveDuration)
        .Add("shineIntervalTime", &Self::shineIntervalTime);
}

void ShineJumpAnimation::OnStart() {
    if (animationType == ShineJumpAnimationType::SHINE)
        PlayShineAnimation();
    else
        PlayShineJumpAnimation();
}

// The jump tween isn't kept in a member, so it can only be ended through its node. This also ends
// other tweens of that node. The node may be unset if only the shine is animated.
void ShineJumpAnimation::OnDestroy() {
    shineSequence.Kill();
    if (jumpingNode)
        Tweens::KillAllOf(*jumpingNode);
}

Tween ShineJumpAnimation::SweepShine() {
    return Tweens::MoveLocal(*shineTransform, shineTargetPosition, shineMoveDuration);
}

const Registration idleAnimations([](TypeRegistry& types) {
    types.Add<ShakeIconAnimation>().Add<ShineJumpAnimation>();
});

} // namespace Pellory
