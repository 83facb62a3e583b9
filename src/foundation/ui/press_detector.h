#pragma once

#include "engine/input/press_trigger.h"
#include "runtime/date_time.h"

namespace Nuvo {

/// Measures how long the pointer has been pressed on its node.
class PressDetector : public PressTrigger {
public:
    /// Returns the duration of the current press in ticks of 100 ns, or 0 if the node isn't pressed.
    int64_t GetPressDuration() const;

    void OnPointerDown(const PointerEvent& event) override;

private:
    DateTime pressStart;
};

} // namespace Nuvo
