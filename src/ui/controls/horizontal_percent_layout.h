#pragma once

#include "engine/canvas/ui_component.h"

namespace Nuvo {

/// Says where a `HorizontalPercentLayout` puts its node.
class PercentLayoutElement : public UIComponent {
public:
    /// From 0 to 1. Exactly 1 is flush right, without the adjustment.
    float Percent() const { return percent; }
    void SetPercent(float value) { percent = value; }

    static void Describe(Fields<PercentLayoutElement>& fields);

    int xPositionAdjustment = 0;

private:
    float percent = 0;
};

/// Keeps its children placed along its width.
class HorizontalPercentLayout : public UIComponent {
protected:
    void OnEnable() override { PlaceChildren(); }
    void OnRectChanged() override { PlaceChildren(); }
    void OnLateUpdate() override { PlaceChildren(); }

private:
    void PlaceChildren();
};

} // namespace Nuvo
