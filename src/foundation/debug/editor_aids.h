#pragma once

#include "engine/math/color.h"
#include "engine/scene/component.h"

namespace Nuvo {

// The types in this file are only meant for a scene editor. Scenes may contain a `DebugRuler` or a `GridRuler`, but
// these do nothing in the game.

/// Tells the scene editor to show an enumeration as a set of flags.
struct EnumFlagAttribute {
    std::optional<std::string> enumName;
};

/// Tells the scene editor that a number stands for a sorting layer, so that it can offer a list of the layers.
struct SortingLayerAttribute {};

/// Tells the scene editor that a text must be one of the `options`, so that it can offer a list of them.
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
