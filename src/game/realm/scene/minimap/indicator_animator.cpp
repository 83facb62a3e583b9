/*
 * Animates the three parts of a marker from one repeating tween. `OnStart` starts the tween, which
 * passes its progress to `Show`, and `Show` turns it into two alphas and a colour through the
 * curves. The curves, colours and targets come from the fields that `Describe` registers.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/data/type_registry.h"
#include "engine/math/animation_curve.h"
#include "engine/math/color.h"
#include "engine/scene/component.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Makes a marker pulse as long as it exists.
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
    // While both colours are white, as by default, the top graphic stays white whatever its curve
    // returns.
    Color startColor = Color::White();
    Color endColor = Color::White();
    Handle<CanvasGroup> botFader;
    Handle<CanvasGroup> midFader;
    Handle<Graphic> topImage;
};

} // namespace

void IndicatorAnimator::OnStart() {
    Tweens::Between(0, 1, animationPeriod, {this, &IndicatorAnimator::Show}).WithLoops(Tween::forever);
}

// The curves needn't be linear. If `topColorCurve` returns 0.5 at a progress of 0.2, the top
// graphic is already halfway between the two colours.
void IndicatorAnimator::Show(float progress) {
    botFader->SetAlpha(botFadeCurve.Evaluate(progress));
    midFader->SetAlpha(midFadeCurve.Evaluate(progress));
    topImage->SetColor(Color::Lerp(startColor, endColor, topColorCurve.Evaluate(progress)));
}

void IndicatorAnimator::Describe(Fields<IndicatorAnimator>& fields) {
    using Self = IndicatorAnimator;
    // Some names here differ from those of the members, such as "bottomFade" for `botFadeCurve`,
    // so renaming a member leaves the registered name as it is.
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

const Registration indicatorAnimator([](TypeRegistry& types) { types.Add<IndicatorAnimator>(); });

} // namespace Pellory
