#pragma once

#include "engine/controls/track_control.h"
#include "engine/scene/scene_event.h"

namespace Engine {

class Scrollbar : public TrackControl {
public:
    /// Returns the position of the handle, from 0 to 1.
    float GetValue() const { return value; }
    void SetValue(float wanted);
    void SetValueWithoutNotify(float wanted);

    /// Sets how much of the track the handle covers, from 0 to 1. The handle never becomes too small to be seen.
    void SetSize(float share);

    static void Describe(Fields<Scrollbar>& fields);

    SceneEvent<float> onValueChanged{this};

protected:
    void OnEnable() override;

private:
    float HandleFraction() const override { return value * (1 - size) + size / 2; }
    void MoveHandleTo(float fraction) override;
    void PlaceHandle();

    float value = 0;
    float size = 0.2f;
};

} // namespace Engine
