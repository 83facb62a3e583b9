#pragma once

#include "engine/canvas/ui_component.h"

namespace Nuvo {

/// Determines where a `HorizontalPercentLayout` places this component's node.
class PercentLayoutElement : public UIComponent {
public:
    /// The node's horizontal position, as a fraction of the layout's width. At 1, a node whose anchors and pivot are on
    /// the left ends exactly at the right edge. At all other values, the node is also shifted by `xPositionAdjustment`.
    float Percent() const { return percent; }
    void SetPercent(float value) { percent = value; }

    static void Describe(Fields<PercentLayoutElement>& fields);

    int xPositionAdjustment = 0;

private:
    float percent = 0;
};

/// Places its children horizontally. The `PercentLayoutElement` of each child gives the position.
class HorizontalPercentLayout : public UIComponent {
protected:
    void OnEnable() override { PlaceChildren(); }
    void OnRectChanged() override { PlaceChildren(); }
    void OnLateUpdate() override { PlaceChildren(); }

private:
    void PlaceChildren();
};

} // namespace Nuvo
