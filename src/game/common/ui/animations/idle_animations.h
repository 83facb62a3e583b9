#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"

namespace Pellory {

/// Shakes an icon repeatedly, with a pause after each shake.
class ShakeIconAnimation : public Component {
public:
    void Play();

    static void Describe(Fields<ShakeIconAnimation>& fields);

protected:
    void OnStart() override { Play(); }

private:
    Handle<SceneNode> contentContainer;
    Vector3 shakeMaxRotation;
    Vector3 shakeMinRotation;
    /// The pause before each shake, and also the pause after it. In seconds.
    float intervalTime = 0;
    float rotationDuration = 0;
    AnimationCurve easeCurve;

    Tween wiggle;
};

NAMED_ENUM(ShineJumpAnimationType, SHINE_AND_JUMP, SHINE);

/// Repeatedly moves a shine across a picture. With `SHINE_AND_JUMP`, the picture also jumps before each shine.
class ShineJumpAnimation : public Component {
public:
    void PlayShineJumpAnimation();
    void PlayShineAnimation();

    static void Describe(Fields<ShineJumpAnimation>& fields);

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    Tween SweepShine();

    ShineJumpAnimationType animationType = ShineJumpAnimationType::SHINE_AND_JUMP;
    Handle<SceneNode> jumpingNode;
    /// The delay before the first jump, in seconds.
    float intervalTime = 3;
    float jumpPower = 3;
    int numJumps = 2;
    float duration = 1;
    Vector3 targetPosition;
    LoopType loopType = LoopType::Restart;
    AnimationCurve easeCurve;

    Handle<SceneNode> shineTransform;
    Vector3 shineInitialPosition;
    Vector3 shineTargetPosition;
    float shineMoveDuration = 0;
    float shineIntervalTime = 0;

    Tween shineSequence;
};

} // namespace Pellory
