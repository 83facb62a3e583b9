#pragma once

#include "engine/input/handlers.h"
#include "engine/scene/component.h"
#include "runtime/date_time.h"

namespace Nuvo {

/// Measures how long the pointer has been held down on its node.
class PressDetector : public Component, public IPressHandler {
public:
    bool IsPressed() const { return pressStart.has_value(); }
    /// In ticks of 100 ns; 0 while it is not pressed.
    int64_t GetPressDuration() const;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

private:
    std::optional<DateTime> pressStart;
};

} // namespace Nuvo
