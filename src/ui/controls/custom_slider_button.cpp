#include "ui/controls/custom_slider_button.h"

#include "engine/frame/frame_time.h"

namespace Nuvo {

void CustomSliderButton::OnPointerDown(const PointerEvent& event) {
    Button::OnPointerDown(event);
    isClicked = IsUsable();
}

void CustomSliderButton::OnPointerUp(const PointerEvent& event) {
    Button::OnPointerUp(event);
    EndPress();
}

void CustomSliderButton::OnUpdate() {
    if (!IsUsable())
        EndPress();
    if (isClicked)
        holdTime += Time::DeltaTime();
}

void CustomSliderButton::OnDisable() {
    Button::OnDisable();
    // Ends the press, because a disabled button isn't notified when the player releases it.
    EndPress();
}

void CustomSliderButton::EndPress() {
    isClicked = false;
    holdTime = 0;
}

} // namespace Nuvo
