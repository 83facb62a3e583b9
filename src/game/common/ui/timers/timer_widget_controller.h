#pragma once

#include "engine/scene/component.h"
#include "game/common/records/timer_state.h"

namespace Engine {
class Slider;
class Text;
} // namespace Engine

namespace Pellory {

class AbstractTimerTracker;

/// Shows the remaining time of a timer in a label. For views without widget data.
class TimerWidgetController : public Component {
public:
    /// Shows the remaining time of `newTracker`. As long as this timer hasn't started, shows the fixed time
    /// `baseSeconds` instead, unless that is 0.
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
