#pragma once

#include "engine/controls/slider.h"

namespace Engine {
class Button;
} // namespace Engine

namespace Nuvo {

/// A slider with two buttons that change its value by one step. When the value changes to an end of the range, the
/// button for this direction is disabled.
class IncrementalSlider : public Slider {
public:
    float IncrementAmount() const { return incrementAmount; }
    void SetIncrementAmount(float value) { incrementAmount = value; }

    static void Describe(Fields<IncrementalSlider>& fields);

protected:
    void OnStart() override;

private:
    void OnIncrement() { Step(incrementAmount); }
    void OnDecrement() { Step(-incrementAmount); }
    void Step(float amount);
    void OnValueChanged(float newValue);

    Handle<Button> incrementButton;
    Handle<Button> decrementButton;
    float incrementAmount = 1;
};

} // namespace Nuvo
