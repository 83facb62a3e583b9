#pragma once

#include "engine/controls/slider.h"

namespace Nuvo {

class CustomSliderButton;

class ISliderMenuActionSource {
public:
    virtual ~ISliderMenuActionSource() = default;

    virtual void OnSliderValueChanged(float value) = 0;
};

/// A slider with a plus and a minus button. The longer the player holds a button, the faster the value changes.
class CustomSliderView : public Component {
public:
    /// Sets the object that is notified whenever the value changes. From then on, the slider also disables its plus
    /// button when the player moves it to the upper end, and its minus button at the lower end.
    void SetActionSource(Handle<ISliderMenuActionSource> source);

    /// This and the next function handle clicks on the buttons. They change the value by `step`, as far as the range
    /// allows.
    void OnIncreaseButtonClicked(int step);
    void OnDecreaseButtonClicked(int step);

    bool SliderInteractable() const { return slider->Interactable(); }
    void SetSliderInteractable(bool interactable);
    float CurrentValue() const { return slider->GetValue(); }
    void SetCurrentValue(float value);
    float MinValue() const { return slider->MinValue(); }
    void SetMinValue(float value) { slider->SetMinValue(value); }
    float MaxValue() const { return slider->MaxValue(); }
    void SetMaxValue(float value) { slider->SetMaxValue(value); }

    void UpdateButtonsInteractable();

    static void Describe(Fields<CustomSliderView>& fields);

    /// The plus button works only while the value is below `increaseCap`, and the minus button only while it is above
    /// `decreaseCap`. The last step may go beyond these limits.
    float increaseCap = std::numeric_limits<float>::infinity();
    float decreaseCap = -std::numeric_limits<float>::infinity();

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    bool CanIncrease() const { return CurrentValue() < MaxValue() && CurrentValue() < increaseCap; }
    bool CanDecrease() const { return CurrentValue() > MinValue() && CurrentValue() > decreaseCap; }
    bool IsHeldAlone(const Handle<CustomSliderButton>& button, const Handle<CustomSliderButton>& other) const;
    int NextHoldStep(const CustomSliderButton& button);
    void ResetHoldSpeed();
    void OnSliderValueChanged(float value);

    Handle<Slider> slider;
    Handle<CustomSliderButton> increaseSliderButton;
    Handle<CustomSliderButton> decreaseSliderButton;
    /// These settings say how fast the value changes while the player holds a button. After `holdThresholdTime`
    /// seconds, it begins to change by `initialScaling` in each frame. Every `timeScaleThreshold` seconds, this amount
    /// is multiplied by `scalingFactor`.
    float holdThresholdTime = 0.4f;
    float initialScaling = 1;
    float timeScaleThreshold = 1;
    float scalingFactor = 2;

    Handle<ISliderMenuActionSource> actionSource;
    float timeUntilNextScale = 0;
    float currentScaling = 0;
};

} // namespace Nuvo
