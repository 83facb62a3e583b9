#include "ui/widgets/text/cross_fading_texts_widget.h"

#include "engine/frame/frame_time.h"
#include "engine/text/text.h"
#include "runtime/fields.h"

#include <cmath>

namespace Nuvo {

void CrossFadingTextsWidget::Setup(const ValueList&) {
    ObserveKey<&CrossFadingTextsWidget::UpdateCrossFading>(text2DataKey);
}

void CrossFadingTextsWidget::StartCrossFading() {
    if ((crossFadeRoutine && !crossFadeRoutine->IsDone()) || !Node().IsActiveInHierarchy())
        return;
    const Value* shared = widgetModel ? widgetModel->Data().Find(initialStartTimeDataKey.keyAsString) : nullptr;
    crossFadeRoutine = StartRoutine(CrossFade(shared ? shared->As<double>() : Time::GameTime()));
}

void CrossFadingTextsWidget::StopCrossFading() {
    if (!crossFadeRoutine)
        return;
    StopRoutine(std::exchange(crossFadeRoutine, nullptr));
    FadeFirstTo(1, 0);
}

void CrossFadingTextsWidget::Describe(Fields<CrossFadingTextsWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("key", &CrossFadingTextsWidget::text2DataKey)
        .Add("startTimeKey", &CrossFadingTextsWidget::initialStartTimeDataKey)
        .Add("text1", &CrossFadingTextsWidget::text1)
        .Add("text2", &CrossFadingTextsWidget::text2)
        .Add("interval", &CrossFadingTextsWidget::crossFadeInterval)
        .Add("fadeTime", &CrossFadingTextsWidget::crossFadeTime);
}

void CrossFadingTextsWidget::OnCreate() {
    text1TransformIndex = text1->Node().SiblingIndex();
    text2TransformIndex = text2->Node().SiblingIndex();
    Widget::OnCreate();
}

void CrossFadingTextsWidget::OnEnable() {
    // The routine ended when the node was deactivated.
    if (widgetModel && widgetModel->ContainsKey(text2DataKey.keyAsString))
        UpdateCrossFading();
}

void CrossFadingTextsWidget::UpdateCrossFading() {
    const std::optional<Value> value = ReadKey("CrossFadingTextsWidget", text2DataKey);
    if (value && value->ToString().empty())
        StopCrossFading();
    else if (value)
        StartCrossFading();
}

Routine CrossFadingTextsWidget::CrossFade(double startTime) {
    ShowInitialAlphas(Time::GameTime() - startTime);
    const double half = HalfCycle();
    while (true) {
        const double cycleLeft = 2 * half - std::fmod(Time::GameTime() - startTime, 2 * half);
        if (const double firstLeft = cycleLeft - half; firstLeft > 0) {
            Arrange(text1TransformIndex, text2TransformIndex);
            FadeFirstTo(1, std::min<float>(crossFadeTime, firstLeft));
            co_await Seconds(firstLeft);
        }
        const double secondLeft = std::min(cycleLeft, half);
        Arrange(text2TransformIndex, text1TransformIndex);
        FadeFirstTo(0, std::min<float>(crossFadeTime, secondLeft));
        co_await Seconds(secondLeft);
    }
}

void CrossFadingTextsWidget::ShowInitialAlphas(double elapsed) {
    const double half = HalfCycle();
    const double inCycle = std::fmod(elapsed, 2 * half);
    if (std::abs(elapsed) < half)
        FadeFirstTo(1, 0);
    else if (inCycle > half)
        FadeFirstTo(std::min<float>(inCycle / crossFadeTime, 1), 0);
    else
        FadeFirstTo(1 - std::min<float>((inCycle - half) / crossFadeTime, 1), 0);
}

void CrossFadingTextsWidget::FadeFirstTo(float alpha, float seconds) {
    text1->CrossFadeAlpha(alpha, seconds, TimeBase::Game);
    text2->CrossFadeAlpha(1 - alpha, seconds, TimeBase::Game);
}

void CrossFadingTextsWidget::Arrange(int firstIndex, int secondIndex) {
    text1->Node().SetSiblingIndex(firstIndex);
    text2->Node().SetSiblingIndex(secondIndex);
}

} // namespace Nuvo
