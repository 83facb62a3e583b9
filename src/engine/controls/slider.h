#pragma once

#include "engine/controls/track_control.h"
#include "engine/scene/scene_event.h"

namespace Engine {

/// Lets the player choose a number within a range. `onValueChanged` is invoked whenever the value changes, except by
/// `SetValueWithoutNotify`.
class Slider : public TrackControl {
public:
    float GetValue() const { return value; }
    void SetValue(float wanted);
    void SetValueWithoutNotify(float wanted);
    float NormalizedValue() const;

    float MinValue() const { return minValue; }
    void SetMinValue(float least);
    float MaxValue() const { return maxValue; }
    void SetMaxValue(float greatest);

    static void Describe(Fields<Slider>& fields);

    SceneEvent<float> onValueChanged{this};

protected:
    void OnEnable() override;

private:
    float HandleFraction() const override { return NormalizedValue(); }
    void MoveHandleTo(float fraction) override;

    float value = 0;
    float minValue = 0;
    float maxValue = 1;
    bool wholeNumbers = false;
    /// A rectangle that shows the value. It covers its parent from the end with the lowest value up to the current
    /// value.
    Handle<RectTransform> fill;
};

} // namespace Engine
