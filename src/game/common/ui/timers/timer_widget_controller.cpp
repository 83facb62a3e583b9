/*
 * Shows the time that a tracker has left, with an optional slider. `OnShow` and `OnHide` attach
 * and detach two observers: one follows the state for as long as the widget is shown, the other
 * refreshes the text on ticks.
 */
#include "game/common/ui/timers/timer_widget_controller.h"

#include "engine/controls/slider.h"
#include "engine/data/type_registry.h"
#include "engine/layout/content_size_fitter.h"
#include "engine/text/text.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "runtime/fields.h"

namespace Pellory {

void TimerWidgetController::SetUpTimer(Ref<AbstractTimerTracker> newTracker, int baseSeconds) {
    // Must run before `tracker` is replaced, since it detaches the observers from the old tracker,
    // which would otherwise keep updating this widget. With a null `newTracker`, `OnShow` returns
    // early and the old text stays.
    OnHide();
    tracker = std::move(newTracker);
    baseTime = baseSeconds;
    OnShow();
}

void TimerWidgetController::OnShow() {
    if (!tracker)
        return;
    tracker->ObserveState({this, &TimerWidgetController::UpdateTimerState}, /*immediate=*/true);
    tracker->ObserveTicks({this, &TimerWidgetController::UpdateTimer});
}

void TimerWidgetController::OnHide() {
    if (!tracker)
        return;
    tracker->RemoveStateObservation({this, &TimerWidgetController::UpdateTimerState});
    tracker->RemoveTickObservation({this, &TimerWidgetController::UpdateTimer});
}

void TimerWidgetController::Describe(Fields<TimerWidgetController>& fields) {
    fields.Add("durationText", &TimerWidgetController::durationText)
        .Add("slider", &TimerWidgetController::slider)
        .Add("enableSlider", &TimerWidgetController::enableSlider)
        .Add("baseTime", &TimerWidgetController::baseTime);
}

void TimerWidgetController::OnCreate() {
    // The text changes its length as the time runs down, so its box follows the preferred size.
    const Handle<ContentSizeFitter> fitter = durationText->Node().GetOrAddComponent<ContentSizeFitter>();
    fitter->SetHorizontalFit(SizeFit::Preferred);
    fitter->SetVerticalFit(SizeFit::Preferred);
}

void TimerWidgetController::UpdateTimerState(TimerState state) {
    // Adds the observer of the ticks again if the timer had finished and now runs again. `OnShow` adds it, too, but the
    // same observer can't be added twice.
    if (state == TimerState::STATE_RUNNING) {
        tracker->ObserveTicks({this, &TimerWidgetController::UpdateTimer});
    } else if (state == TimerState::STATE_FINISHED) {
        // No tick follows the end, so the final time must be written here.
        UpdateTimer();
        tracker->RemoveTickObservation({this, &TimerWidgetController::UpdateTimer});
    }
}

void TimerWidgetController::UpdateTimer() {
    const bool isStarted = tracker->IsStarted();
    if (slider)
        slider->Node().SetActive(isStarted && enableSlider);
    // Before the start, shows the fixed time `baseTime`, if there is one.
    if (isStarted || baseTime > 0) {
        // With a `baseTime` of 90, the text shows 90 seconds before the start, and 45 once the
        // tracker has started and has 45 left. If `baseTime` is 0, the text stays untouched until
        // the start.
        const int shownSeconds = isStarted ? tracker->GetTimeRemaining() : baseTime;
        durationText->SetText(LocalizationUtility::FormatAbbreviatedTimeSpanFromSeconds(shownSeconds));
    }
}

const Registration timerWidgetController([](TypeRegistry& types) {
    types.Add<TimerWidgetController>()
        .Method("OnShow", &TimerWidgetController::OnShow)
        .Method("OnHide", &TimerWidgetController::OnHide);
});

} // namespace Pellory
