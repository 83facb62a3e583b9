#include "ui/widgets/text/cross_fading_texts_widget.h"

#include "engine/frame/frame_time.h"
#include "engine/text/text.h"
#include "runtime/fields.h"

#include <cmath>

namespace Nuvo {

void CrossFadingTextsWidget::Setup(const ListRef&) {
    ObserveKey<&CrossFadingTextsWidget::UpdateCrossFading>(text2DataKey);
}

void CrossFadingTextsWidget::StartCrossFading() {
    if ((crossFadeRoutine && !crossFadeRoutine->IsDone()) || !Node().IsActiveInHierarchy())
        return;
    const Value* sharedStartTime =
        widgetModel ? widgetModel->Data().Find(initialStartTimeDataKey.keyAsString) : nullptr;
    crossFadeRoutine = StartRoutine(CrossFade(sharedStartTime ? sharedStartTime->As<double>() : Time::GameTime()));
}

void CrossFadingTextsWidget::StopCrossFading() {
    if (!crossFadeRoutine)
        return;
    StopRoutine(std::exchange(crossFadeRoutine, nullptr));
    FadeTexts(/*firstAlpha=*/1, /*seconds=*/0);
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
    // Starts the animation again if needed, because deactivating the node has ended it.
    if (widgetModel && widgetModel->ContainsKey(text2DataKey.keyAsString))
        UpdateCrossFading();
}

void CrossFadingTextsWidget::UpdateCrossFading() {
    const std::optional<Value> value = ReadKey(/*nameInLog=*/"CrossFadingTextsWidget", text2DataKey);
    if (value && value->ToString().empty())
        StopCrossFading();
    else if (value)
        StartCrossFading();
}

Routine CrossFadingTextsWidget::CrossFade(double startTime) {
    // The start time may be in the past. So the texts first jump to the state that they should have by now. The loop
    // continues from there.
    const Turn turnNow = TurnAt(Time::GameTime() - startTime);
    const float firstAlpha = turnNow.isOfFirstText ? turnNow.fadedInShare : 1 - turnNow.fadedInShare;
    FadeTexts(firstAlpha, /*seconds=*/0);
    while (true) {
        const Turn turn = TurnAt(Time::GameTime() - startTime);
        // The text whose turn it is always gets the first text's place among the nodes, and so the same drawing order.
        if (turn.isOfFirstText)
            SetSiblingIndexes(text1TransformIndex, text2TransformIndex);
        else
            SetSiblingIndexes(text2TransformIndex, text1TransformIndex);
        FadeTexts(/*firstAlpha=*/turn.isOfFirstText ? 1 : 0, (1 - turn.fadedInShare) * crossFadeTime);
        co_await Seconds(turn.secondsLeft);
    }
}

CrossFadingTextsWidget::Turn CrossFadingTextsWidget::TurnAt(double elapsed) const {
    // A cycle consists of one turn for each text. A turn begins with the fade.
    const double turnSeconds = crossFadeTime + crossFadeInterval;
    const double secondsInCycle = std::fmod(elapsed, 2 * turnSeconds);
    const bool isOfFirstText = secondsInCycle < turnSeconds;
    const double secondsInTurn = isOfFirstText ? secondsInCycle : secondsInCycle - turnSeconds;
    // The first text does not fade in on its first turn, because it is visible from the start.
    const bool isFading = elapsed >= turnSeconds && secondsInTurn < crossFadeTime;
    return {.isOfFirstText = isOfFirstText,
            .fadedInShare = isFading ? static_cast<float>(secondsInTurn / crossFadeTime) : 1,
            .secondsLeft = turnSeconds - secondsInTurn};
}

void CrossFadingTextsWidget::FadeTexts(float firstAlpha, float seconds) {
    text1->CrossFadeAlpha(firstAlpha, seconds, TimeBase::Game);
    text2->CrossFadeAlpha(1 - firstAlpha, seconds, TimeBase::Game);
}

void CrossFadingTextsWidget::SetSiblingIndexes(int firstIndex, int secondIndex) {
    text1->Node().SetSiblingIndex(firstIndex);
    text2->Node().SetSiblingIndex(secondIndex);
}

} // namespace Nuvo
