/*
 * Jumps the image to the current progress and then moves it evenly to the next one.
 */
#include "ui/widgets/display/animated_image_progress_widget.h"

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"

#include <cmath>

namespace Nuvo {

void AnimatedImageProgressWidget::Describe(Fields<AnimatedImageProgressWidget>& fields) {
    fields.Inherit<ImageProgressWidget>()
        .Add("fromKey", &AnimatedImageProgressWidget::currentProgressKey)
        .Add("toKey", &AnimatedImageProgressWidget::progressToAnimateToKey)
        .Add("durationKey", &AnimatedImageProgressWidget::durationToAnimateForKey);
}

void AnimatedImageProgressWidget::UpdateProgress() {
    constexpr float tolerance = 0.0001f;
    // An earlier animation must stop first, or it would go on overwriting the values shown below.
    activeTween.Kill();
    const float current = ReadNumber(currentProgressKey, "current progress");
    ShowWithoutClamping(current);
    const float target = ReadNumber(progressToAnimateToKey, "next progress");
    // From 0.5 to 0.50005 the difference is below the tolerance, so the image stays at 0.5 and the
    // duration isn't read.
    if (std::abs(target - current) < tolerance)
        return;
    const float seconds = ReadNumber(durationToAnimateForKey, "duration");
    activeTween = Tweens::Between(current, target, seconds, {this, &AnimatedImageProgressWidget::ShowWithoutClamping})
                      .WithEase(Ease::Linear);
}

float AnimatedImageProgressWidget::ReadNumber(const WidgetDataKey& key, std::string_view purpose) const {
    const float number = ToProgress(widgetModel->Item(key.keyAsString), purpose);
    // NaN must not get through: each comparison with it is false, so the tolerance test would not
    // stop it and an animation would start with it.
    return std::isnan(number) ? 0 : number;
}

void AnimatedImageProgressWidget::ShowWithoutClamping(float value) {
    // An image that isn't filled is resized by its right anchor instead. A value of 0.25 puts that
    // anchor at a quarter of the parent's width.
    if (image->Type() == ImageType::Filled)
        image->SetFillAmount(value);
    else
        image->GetRectTransform().SetAnchorMax({value, 1});
}

} // namespace Nuvo
