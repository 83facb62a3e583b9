/*
 * Animates a number in a label from a start value to a target value, driven by a dictionary that
 * arrives under an observed widget data key. A new target starts a routine or redirects the
 * running one, while a repeated target doesn't restart the count. The routine writes an
 * interpolated number once per frame and ends by showing the exact target in the normal colour and
 * scale. The update method and the routine communicate through the member fields, so a new start
 * value, target, start time or style takes effect in the running loop.
 */
#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "engine/math/color.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/tween/tweens.h"
#include "game/common/attributes/attribute_view_extensions.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/widgets/widget.h"

namespace Pellory {
namespace {

/// Counts the number in a label up to the new value of an attribute. Meanwhile, the label is larger and has another
/// colour.
class AttributeCountUpAnimationWidget : public Widget {
public:
    static void Describe(Fields<AttributeCountUpAnimationWidget>& fields);
    static void Wire(AttributeCountUpAnimationWidget& widget);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdateAnimation(const Value& animationData);
    Routine StartAnimation();
    void ShowTargetInNormalLook();
    void ShowValue(float value);
    void TweenLabelColorTo(Color color);
    void TweenLabelScaleTo(Vector3 scale, bool pulsate);

    Handle<Text> progressTextLabel;
    WidgetDataKey animationDataKey{"current_count_up_animation_data"};
    float animationDuration = 1;
    Color labelColorDefault = Color::White();
    Color labelColorAnimated = Color::White();
    Vector3 labelScaleDefault = Vector3::One();
    Vector3 labelScaleAnimated = Vector3::One() * 1.1f;
    float labelColorSwitchDuration = 0.25f;
    float labelScaleDuration = 0.25f;
    bool enableLabelPulsation = false;
    Ease labelPulsationEase = Ease::InOutSine;

    /// The routine of the latest animation. Check with `IsDone` whether it is still running, because hiding the cell
    /// ends it without notifying the widget.
    Ref<RunningRoutine> animation;
    Ref<AttributeRenderOptions> renderStyle;
    float startValue = 0;
    // Kept after the count has ended, so that data with the same target is recognised and not
    // counted again.
    float targetValue = 0;
    // The number shown last, from which a count continues if the target changes midway.
    float currentValue = 0;
    double startAnimationTime = 0;
    Tween colorTweener;
    Tween scaleTweener;
};

} // namespace

void AttributeCountUpAnimationWidget::Describe(Fields<AttributeCountUpAnimationWidget>& fields) {
    using Self = AttributeCountUpAnimationWidget;
    fields.Inherit<Widget>()
        .Add("label", &Self::progressTextLabel)
        .Add("key", &Self::animationDataKey)
        .Add("duration", &Self::animationDuration)
        .Add("color", &Self::labelColorDefault)
        .Add("animatedColor", &Self::labelColorAnimated)
        .Add("scale", &Self::labelScaleDefault)
        .Add("animatedScale", &Self::labelScaleAnimated)
        .Add("colorDuration", &Self::labelColorSwitchDuration)
        .Add("scaleDuration", &Self::labelScaleDuration)
        .Add("pulsate", &Self::enableLabelPulsation)
        .Add("pulsationEase", &Self::labelPulsationEase);
}

void AttributeCountUpAnimationWidget::Wire(AttributeCountUpAnimationWidget& widget) {
    widget.FindUnlessSet(widget.progressTextLabel);
}

void AttributeCountUpAnimationWidget::OnEnable() {
    ObserveKey<&AttributeCountUpAnimationWidget::UpdateAnimation>(animationDataKey);
}

void AttributeCountUpAnimationWidget::OnDisable() {
    StopObservingKey<&AttributeCountUpAnimationWidget::UpdateAnimation>(animationDataKey);
}

void AttributeCountUpAnimationWidget::UpdateAnimation(const Value& animationData) {
    // Null, as written for cells without a count-up, leaves the label and a running animation as
    // they are.
    if (!animationData.IsDictionary())
        return;
    const bool isAnimating = animation && !animation->IsDone();
    const float target = animationData.Get("target_value").AsOrDefault<float>();
    // Read before the targets are compared, so a new style applies even if the target is the same.
    renderStyle = animationData.Get("render_style").AsOrDefault<Ref<AttributeRenderOptions>>();
    if (target == targetValue) {
        // The label's text widget may have set it to the start value, which the data also contains. If no animation is
        // running, shows the target value.
        if (!isAnimating)
            ShowTargetInNormalLook();
        return;
    }

    targetValue = target;
    startAnimationTime = Time::GameTime();
    // Going on from the shown number avoids a jump. For example, if a count from 0 to 100 is at 50
    // when the target 200 arrives, it goes from 50 to 200 over a full duration.
    startValue = isAnimating ? currentValue : animationData.Get("start_value").AsOrDefault<float>();
    // A running animation reads the new values in its next frame.
    if (!isAnimating)
        animation = StartRoutine(StartAnimation());
}

Routine AttributeCountUpAnimationWidget::StartAnimation() {
    TweenLabelColorTo(labelColorAnimated);
    TweenLabelScaleTo(labelScaleAnimated, /*pulsate=*/enableLabelPulsation);
    // A duration of 0 skips the loop and with it the division, and the target appears at once.
    while (Time::GameTime() < startAnimationTime + animationDuration) {
        const auto elapsedFraction = static_cast<float>((Time::GameTime() - startAnimationTime) / animationDuration);
        // With a duration of 1 second, a count from 10 to 20 shows 12.5 after 0.25 seconds.
        ShowValue(Lerp(startValue, targetValue, elapsedFraction));
        co_await NextFrame();
    }
    // The last number from the loop is usually a little short of the target, so the exact one must
    // be written here.
    ShowTargetInNormalLook();
}

void AttributeCountUpAnimationWidget::ShowTargetInNormalLook() {
    ShowValue(targetValue);
    TweenLabelColorTo(labelColorDefault);
    TweenLabelScaleTo(labelScaleDefault, /*pulsate=*/false);
}

void AttributeCountUpAnimationWidget::ShowValue(float value) {
    currentValue = value;
    progressTextLabel->SetText(renderStyle ? AttributeRenderOptionsExtensions::ApplyDisplayRule(*renderStyle, value)
                                           : Format("{0}", value));
}

void AttributeCountUpAnimationWidget::TweenLabelColorTo(Color color) {
    // Ends the previous tween, which would otherwise go on writing the same colour.
    colorTweener.Kill();
    colorTweener = Tweens::Recolor(*progressTextLabel, color, labelColorSwitchDuration);
}

void AttributeCountUpAnimationWidget::TweenLabelScaleTo(Vector3 scale, bool pulsate) {
    scaleTweener.Kill();
    scaleTweener = Tweens::Scale(progressTextLabel->Node(), scale, labelScaleDuration);
    // An endless loop has no end of its own. It stops when the next call kills the tween, as
    // happens through `ShowTargetInNormalLook`.
    if (pulsate)
        scaleTweener.WithEase(labelPulsationEase).WithLoops(Tween::forever, LoopType::Yoyo);
}

const Registration attributeCountUpAnimationWidget([](TypeRegistry& types) {
    types.Add<AttributeCountUpAnimationWidget>().Wire(&AttributeCountUpAnimationWidget::Wire);
});

} // namespace Pellory
