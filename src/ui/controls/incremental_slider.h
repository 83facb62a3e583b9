#pragma once

#include "engine/controls/slider.h"

namespace Engine {
class Button;
} // namespace Engine

namespace Nuvo {

/// A slider with two step buttons, each switched off when a change reaches its end of the range.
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
