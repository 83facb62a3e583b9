#pragma once

#include "ui/widgets/input/button_widget.h"

namespace Nuvo {

class PressDetector;

/// Counts a long enough press as its click, once in its life.
class LongPressButtonWidget : public ButtonWidget {
public:
    static void Describe(Fields<LongPressButtonWidget>& fields);

    int pressDurationMilliseconds = 0;
    Handle<PressDetector> pressDetector;

protected:
    /// From 0 to 1.
    virtual void UpdateProgress(float /*ratio*/) {}

    void ConnectControl() override;
    void OnUpdate() override;

private:
    bool pressComplete = false;
    bool pressInProgress = false;
};

} // namespace Nuvo
