/*
 * Checks in each update how long the button has been held, reports the progress, and passes a long
 * enough press to the click handling of the base class.
 */
#include "ui/widgets/input/long_press_button_widget.h"

#include "foundation/ui/press_detector.h"
#include "runtime/fields.h"

namespace Nuvo {

void LongPressButtonWidget::Describe(Fields<LongPressButtonWidget>& fields) {
    fields.Inherit<ButtonWidget>()
        .Add("pressDurationMilliseconds", &LongPressButtonWidget::pressDurationMilliseconds)
        .Add("pressDetector", &LongPressButtonWidget::pressDetector);
}

void LongPressButtonWidget::ConnectControl() {
    // The base version is not called, so an ordinary short click is not connected to
    // `OnButtonClick`.
    if (!pressDetector)
        pressDetector = Node().GetOrAddComponent<PressDetector>();
}

void LongPressButtonWidget::OnUpdate() {
    // The button works only once.
    if (pressComplete)
        return;
    if (pressDetector->IsPressed()) {
        const double heldMilliseconds = TimeSpan::FromTicks(pressDetector->GetPressDuration()).TotalMilliseconds();
        pressInProgress = true;
        pressComplete = heldMilliseconds >= pressDurationMilliseconds;
        // With a duration of 1000, a press of 250 ms gives 0.25. A duration of 0 completes at
        // once, so there is no division by zero.
        UpdateProgress(pressComplete ? 1 : static_cast<float>(heldMilliseconds / pressDurationMilliseconds));
        if (pressComplete)
            OnButtonClick();
    } else if (pressInProgress) {
        // Clearing the flag makes a press that ended too early reset the progress once, not in
        // each later update.
        pressInProgress = false;
        UpdateProgress(0);
    }
}

} // namespace Nuvo
