#pragma once

#include "engine/math/animation_curve.h"
#include "engine/scene/component.h"
#include "engine/tween/sequence.h"

namespace Engine {
class RectTransform;
}

namespace Pellory {

/// Makes a screen-edge pointer pop up, and shrink away.
class LocationPointerAnimationController final : public Component {
public:
    /// Starting one ends the other, whose `onComplete` then never runs.
    void TriggerAppearAnimation(Callback<> onComplete = {}) { Play(appear, shown, std::move(onComplete)); }
    void TriggerDisappearAnimation(Callback<> onComplete = {}) { Play(disappear, hidden, std::move(onComplete)); }
    void AppearWithoutAnimation() { Set(shown); }
    void DisappearWithoutAnimation() { Set(hidden); }
    void KillAnimation() { sequence.Kill(); }

    static void Describe(Fields<LocationPointerAnimationController>& fields);

private:
    /// How one of the two plays.
    struct Motion {
        static void Describe(Fields<Motion>& fields);

        float seconds = 0.3f;
        AnimationCurve iconSize;
        AnimationCurve arrowPosition;
        AnimationCurve arrowScale;
        AnimationCurve textScale;
        AnimationCurve shadowSize;
    };

    /// How it looks once one has ended.
    struct Look {
        float iconSize;
        float shadowSize;
        float scale;
        float arrowY;
    };

    static constexpr Look shown{76, 147, 1, -48};
    static constexpr Look hidden{0, 0, 0, 0};

    void Play(const Motion& motion, const Look& look, Callback<> onComplete);
    void Set(const Look& look);

    // Any may be missing.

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
