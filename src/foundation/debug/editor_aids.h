#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

namespace Nuvo {

// Marks for a scene editor. Scenes may carry them, but none does anything while the game runs.

/// An enumeration that is edited as a set of flags.
struct EnumFlagAttribute {
    std::optional<std::string> enumName;
};

/// A number that is chosen among the sorting layers.
struct SortingLayerAttribute {};

/// A text that is chosen among the options.
struct StringSelectionAttribute {
    std::vector<std::string> options;
};

class DebugRuler : public Component {
public:
    void SetRuler(int /*graduations*/, int /*lineLength*/, int /*distanceBetweenGraduations*/) {}

    static void Describe(Fields<DebugRuler>& fields);

    Color color = Color::Red();
    Vector3 labelOffset{0.3f, 0.3f, 0.3f};
};

class GridRuler : public Component {
public:
    void SetXY(int x, int y);

    static void Describe(Fields<GridRuler>& fields);

    Handle<DebugRuler> rulerX;
    Handle<DebugRuler> rulerY;
};

} // namespace Nuvo
