#pragma once

#include "engine/controls/button.h"

namespace Nuvo {

/// A button that measures how long the player holds it.
class CustomSliderButton : public Button {
public:
    bool IsHeld() const { return isClicked; }
    /// In seconds.
    float CurrentHoldTime() const { return holdTime; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    void EndPress();

    bool isClicked = false;
    float holdTime = 0;
};

} // namespace Nuvo
