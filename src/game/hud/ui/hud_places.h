#pragma once

#include "engine/layout/layout_group.h"

#include <array>

namespace Pellory {

/// Square places for buttons that come and go, from the right. A button takes the one of its number, so that the player
/// knows where to look for it, or else the first that is free. There it stays until it hides, and none comes between
/// the player's finger and another. Whoever finds no place waits unseen.
class HudPlaces final : public LayoutGroup {
public:
    LayoutSizes Measure(int axis) override;
    void Arrange(int axis) override;

    static void Describe(Fields<HudPlaces>& fields);

protected:
    void OnStart() override;

private:
    void AssignPlaces();

    float spacing = 8;
    /// At first every button is there, until its data hides it.
    bool isOpen = false;
    /// Null where a place is free.
    std::array<Handle<RectTransform>, 3> places;
};

} // namespace Pellory
