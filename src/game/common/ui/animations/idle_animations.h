#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"

namespace Pellory {

/// Wiggles an icon now and then, from its start on.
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
    /// It rests this long before each wiggle, and again after it.
    float intervalTime = 0;
    float rotationDuration = 0;
    AnimationCurve easeCurve;

    Tween wiggle;
};

NAMED_ENUM(ShineJumpAnimationType, SHINE_AND_JUMP, SHINE);

/// Sweeps a shine across something again and again, from its start on: after each jump, or without jumping.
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
    Handle<SceneNode> transformAnimation;
    /// Before the first jump.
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
