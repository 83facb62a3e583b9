/*
 * Moves the parts of a pointer to one of two fixed looks, `shown` or `hidden`, either over time in
 * `Play` or at once in `ApplyLook`. Both kill the running animation first, so that two animations
 * never change the same parts. `Play` joins one tween for each part that exists into a single
 * sequence, in which they all run side by side.
 */
#include "game/realm/scene/pointers/location_pointer_animation_controller.h"

#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Pellory {

void LocationPointerAnimationController::Play(const Motion& motion, const Look& look, Callback<> onComplete) {
    // This comes before `sequence` is replaced, because afterwards nothing here could stop the old
    // animation.
    KillAnimation();
    sequence = Tweens::NewSequence();
    const auto addToSequence = [&](const Tween& tween, const AnimationCurve& curve) {
        // Each tween is inserted at time 0, so they run in parallel. The curve is set for each
        // tween, because the parts may move differently within the same time.
        sequence.Insert(0, tween.WithEase(curve));
    };
    // Images change their size, for example to 76 x 76 when the pointer appears, while the texts
    // and the arrow below are scaled to 1.
    for (const auto& part : {realmIndicator, icon, overlayIcon}) {
        if (part)
            addToSequence(Tweens::Resize(*part, Vector2::One() * look.iconSize, motion.seconds), motion.iconSizeCurve);
    }
    if (shadow)
        addToSequence(Tweens::Resize(*shadow, Vector2::One() * look.shadowSize, motion.seconds),
                      motion.shadowSizeCurve);
    for (const auto& part : {distance, clusterCount}) {
        if (part)
            addToSequence(Tweens::Scale(part->Node(), look.scale, motion.seconds), motion.textScaleCurve);
    }
    if (arrow) {
        addToSequence(Tweens::Scale(arrow->Node(), look.scale, motion.seconds), motion.arrowScaleCurve);
        addToSequence(Tweens::MoveAnchoredY(*arrow, look.arrowY, motion.seconds), motion.arrowPositionCurve);
    }
    // All tweens last `motion.seconds`, so the callback runs when the last of them ends.
    if (onComplete)
        sequence.InsertCallback(motion.seconds, std::move(onComplete));
    sequence.WithTarget(*this); // Ends the animation when this component is destroyed.
}

void LocationPointerAnimationController::ApplyLook(const Look& look) {
    KillAnimation();
    for (const auto& part : {realmIndicator, icon, overlayIcon}) {
        if (part)
            part->SetSizeDelta(Vector2::One() * look.iconSize);
    }
    if (shadow)
        shadow->SetSizeDelta(Vector2::One() * look.shadowSize);
    for (const auto& part : {distance, clusterCount, arrow}) {
        if (part)
            part->Node().SetLocalScale(Vector3::One() * look.scale);
    }
    // This also sets x to 0, while `Play` moves the arrow only along y.
    if (arrow)
        arrow->SetAnchoredPosition({0, look.arrowY});
}

void LocationPointerAnimationController::Motion::Describe(Fields<Motion>& fields) {
    fields.Add("seconds", &Motion::seconds)
        .Add("iconSize", &Motion::iconSizeCurve)
        .Add("arrowPosition", &Motion::arrowPositionCurve)
        .Add("arrowScale", &Motion::arrowScaleCurve)
        .Add("textScale", &Motion::textScaleCurve)
        .Add("shadowSize", &Motion::shadowSizeCurve);
}

void LocationPointerAnimationController::Describe(Fields<LocationPointerAnimationController>& fields) {
    using Self = LocationPointerAnimationController;
    fields.Add("realmIndicator", &Self::realmIndicator)
        .Add("icon", &Self::icon)
        .Add("overlayIcon", &Self::overlayIcon)
        .Add("shadow", &Self::shadow)
        .Add("arrow", &Self::arrow)
        .Add("distance", &Self::distance)
        .Add("clusterCount", &Self::clusterCount)
        .Add("appear", &Self::appear)
        .Add("disappear", &Self::disappear);
}

const Registration locationPointerAnimationController([](TypeRegistry& types) {
    types.Add<LocationPointerAnimationController>();
});

} // namespace Pellory
