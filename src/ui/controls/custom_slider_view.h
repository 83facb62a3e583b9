#pragma once

#include "engine/controls/slider.h"

namespace Nuvo {

class CustomSliderButton;

class ISliderMenuActionSource {
public:
    virtual ~ISliderMenuActionSource() = default;

    virtual void OnSliderValueChanged(float value) = 0;
};

/// A slider with plus and minus buttons, which step faster the longer they are held.
class CustomSliderView : public Component {
public:
    /// From then on the source hears of every change, and the buttons follow the value.
    void SetActionSource(Handle<ISliderMenuActionSource> source);

    /// For the buttons' clicks.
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

    void CheckButtonsInteractable();

    static void Describe(Fields<CustomSliderView>& fields);

    /// The buttons work only between these, though one step may pass them.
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
    void OnButtonUp();
    void OnSliderValueChanged(float value);

    Handle<Slider> slider;
    Handle<CustomSliderButton> increaseSliderButton;
    Handle<CustomSliderButton> decreaseSliderButton;
    /// After this many seconds a hold steps every frame: by `initialScaling` at first, and by
    /// `scalingFactor` times more every `timeScaleThreshold` seconds.
    float holdThresholdTime = 0.4f;
    float initialScaling = 1;
    float timeScaleThreshold = 1;
    float scalingFactor = 2;

    Handle<ISliderMenuActionSource> actionSource;
    float timeUntilNextScale = 0;
    float currentScaling = 0;
};

} // namespace Nuvo
