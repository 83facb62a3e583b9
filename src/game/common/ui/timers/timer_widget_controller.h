#pragma once

#include "engine/scene/component.h"
#include "game/common/records/timer_state.h"

namespace Engine {
class Slider;
class Text;
} // namespace Engine

namespace Pellory {

class AbstractTimerTracker;

/// Writes a tracker's remaining time into a label, for a view that has no widget data.
class TimerWidgetController : public Component {
public:
    /// `baseSeconds` is shown until the timer has started.
    void SetUpTimer(Ref<AbstractTimerTracker> newTracker, int baseSeconds);
    void OnShow();
    void OnHide();

    static void Describe(Fields<TimerWidgetController>& fields);

protected:
    void OnCreate() override;

private:
    void UpdateTimerState(TimerState state);
    void UpdateTimer();

    Handle<Text> durationText;
    Handle<Slider> slider;
    bool enableSlider = false;
    Ref<AbstractTimerTracker> tracker;
    int baseTime = 0;
};

} // namespace Pellory
