/*
 * Stores the UTC time at each pointer down, and subtracts it from the current time while pressed.
 */
#include "foundation/ui/press_detector.h"

namespace Nuvo {

int64_t PressDetector::GetPressDuration() const {
    return IsPressed() ? (DateTime::UtcNow() - pressStart).Ticks() : 0;
}

void PressDetector::OnPointerDown(const PointerEvent& event) {
    pressStart = DateTime::UtcNow();
    PressTrigger::OnPointerDown(event);
}

} // namespace Nuvo
