#pragma once

#include "ui/widgets/input/button_widget.h"

namespace Nuvo {

class PressDetector;

/// Treats a press as a click if it is long enough. After the first long press, the button does not react any more.
class LongPressButtonWidget : public ButtonWidget {
public:
    static void Describe(Fields<LongPressButtonWidget>& fields);

    int pressDurationMilliseconds = 0;
    Handle<PressDetector> pressDetector;

protected:
    /// Override this to show how much of the long press is done, from 0 to 1.
    virtual void UpdateProgress(float /*ratio*/) {}

    void ConnectControl() override;
    void OnUpdate() override;

private:
    bool pressComplete = false;
    bool pressInProgress = false;
};

} // namespace Nuvo
