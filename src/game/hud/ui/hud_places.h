#pragma once

#include "engine/layout/layout_group.h"

#include <array>

namespace Pellory {

/// Square places for buttons that come and go, from the right. A button takes the first that is free and stays there
/// until it hides, so that none comes between the player's finger and another. Whoever finds no place waits for one
/// outside, where a mask should hide it.
class HudPlaces final : public LayoutGroup {
public:
    LayoutSizes Measure(int axis) override;
    void Arrange(int axis) override;

    static void Describe(Fields<HudPlaces>& fields);

private:
    void AssignPlaces();
    float PlaceSize() const { return InnerSize(1); }

    float spacing = 8;
    /// Null where a place is free.
    std::array<Handle<RectTransform>, 3> places;
};

} // namespace Pellory
