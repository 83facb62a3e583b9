#pragma once

#include "engine/math/animation_curve.h"
#include "engine/math/color.h"
#include "engine/scene/component.h"

namespace Engine {
class CanvasGroup;
class Graphic;
} // namespace Engine

namespace Pellory {

/// Makes a marker pulse for as long as it is there.
class IndicatorAnimator final : public Component {
public:
    static void Describe(Fields<IndicatorAnimator>& fields);

protected:
    void OnStart() override;

private:
    void Show(float progress);

    float animationPeriod = 1;
    AnimationCurve botFadeCurve;
    AnimationCurve midFadeCurve;
    AnimationCurve topColorCurve;
    Color startColor = Color::White();
    Color endColor = Color::White();
    Handle<CanvasGroup> botFader;
    Handle<CanvasGroup> midFader;
    Handle<Graphic> topImage;
};

} // namespace Pellory
