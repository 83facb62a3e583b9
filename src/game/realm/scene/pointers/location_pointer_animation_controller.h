#pragma once

#include "engine/math/animation_curve.h"
#include "engine/scene/component.h"
#include "engine/tween/sequence.h"

namespace Engine {
class RectTransform;
}

namespace Pellory {

/// Animates how a pointer at the edge of the screen appears and disappears.
class LocationPointerAnimationController final : public Component {
public:
    /// This and the next function start an animation, and stop the one that is running. The `onComplete` of a stopped
    /// animation never runs.
    void TriggerAppearAnimation(Callback<> onComplete = {}) { Play(appear, shown, std::move(onComplete)); }
    void TriggerDisappearAnimation(Callback<> onComplete = {}) { Play(disappear, hidden, std::move(onComplete)); }
    void AppearWithoutAnimation() { ApplyLook(shown); }
    void DisappearWithoutAnimation() { ApplyLook(hidden); }
    void KillAnimation() { sequence.Kill(); }

    static void Describe(Fields<LocationPointerAnimationController>& fields);

private:
    /// The duration and the curves of one animation.
    struct Motion {
        static void Describe(Fields<Motion>& fields);

        float seconds = 0.3f;
        AnimationCurve iconSizeCurve;
        AnimationCurve arrowPositionCurve;
        AnimationCurve arrowScaleCurve;
        AnimationCurve textScaleCurve;
        AnimationCurve shadowSizeCurve;
    };

    /// The sizes of the pointer's parts and the position of its arrow at the end of an animation.
    struct Look {
        float iconSize;
        float shadowSize;
        float scale;
        float arrowY;
    };

    static constexpr Look shown{76, 147, 1, -48};
    static constexpr Look hidden{0, 0, 0, 0};

    void Play(const Motion& motion, const Look& look, Callback<> onComplete);
    void ApplyLook(const Look& look);

    // Each of the next handles may be null.

    Handle<RectTransform> realmIndicator;
    Handle<RectTransform> icon;
    Handle<RectTransform> overlayIcon;
    Handle<RectTransform> shadow;
    Handle<RectTransform> arrow;
    Handle<RectTransform> distance;
    Handle<RectTransform> clusterCount;

    Motion appear;
    Motion disappear;
    Sequence sequence;
};

} // namespace Pellory
