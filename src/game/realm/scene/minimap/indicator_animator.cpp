#include "game/realm/scene/minimap/indicator_animator.h"

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Pellory {

void IndicatorAnimator::OnStart() {
    Tweens::Between(0, 1, animationPeriod, {this, &IndicatorAnimator::Show}).WithLoops(Tween::forever);
}

void IndicatorAnimator::Show(float progress) {
    botFader->SetAlpha(botFadeCurve.Evaluate(progress));
    midFader->SetAlpha(midFadeCurve.Evaluate(progress));
    topImage->SetColor(Color::Lerp(startColor, endColor, topColorCurve.Evaluate(progress)));
}

void IndicatorAnimator::Describe(Fields<IndicatorAnimator>& fields) {
    using Self = IndicatorAnimator;
    fields.Add("animationPeriod", &Self::animationPeriod)
        .Add("bottomFade", &Self::botFadeCurve)
        .Add("middleFade", &Self::midFadeCurve)
        .Add("topColor", &Self::topColorCurve)
        .Add("startColor", &Self::startColor)
        .Add("endColor", &Self::endColor)
        .Add("bottom", &Self::botFader)
        .Add("middle", &Self::midFader)
        .Add("top", &Self::topImage);
}

} // namespace Pellory
