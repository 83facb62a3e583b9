#pragma once

#include "engine/controls/track_control.h"
#include "engine/scene/scene_event.h"

namespace Engine {

/// A number within a range. Every change is reported, whether the player, code or a new range made it.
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
    /// Covers its parent up to the value.
    Handle<RectTransform> fill;
};

} // namespace Engine
