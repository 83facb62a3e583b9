#include "foundation/ui/press_detector.h"

namespace Nuvo {

int64_t PressDetector::GetPressDuration() const {
    return pressStart ? (DateTime::UtcNow() - *pressStart).Ticks() : 0;
}

void PressDetector::OnPointerDown(const PointerEvent&) {
    pressStart = DateTime::UtcNow();
}

void PressDetector::OnPointerUp(const PointerEvent&) {
    pressStart.reset();
}

} // namespace Nuvo
