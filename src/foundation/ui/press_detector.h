#pragma once

#include "engine/input/press_trigger.h"
#include "runtime/date_time.h"

namespace Nuvo {

/// Measures how long the pointer has been held down on its node.
class PressDetector : public PressTrigger {
public:
    /// In ticks of 100 ns; 0 while it is not pressed.
    int64_t GetPressDuration() const;

    void OnPointerDown(const PointerEvent& event) override;

private:
    DateTime pressStart;
};

} // namespace Nuvo
