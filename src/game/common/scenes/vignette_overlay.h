#pragma once

#include "engine/canvas/graphic.h"

namespace Pellory {

/// Fills its rectangle with its colour, except for a round hole with a soft edge.
class VignetteOverlay : public Graphic {
public:
    struct Hole {
        bool operator==(const Hole&) const = default;

        /// The centre of the hole, relative to the middle of the rectangle.
        Vector2 center;
        /// The overlay is transparent within `innerRadius`, and has its full colour beyond `outerRadius`.
        float innerRadius = 0;
        float outerRadius = 0;
    };

    void SetHole(const Hole& value) { ChangeMesh(hole, value); }

protected:
    void FillMesh(MeshBuilder& mesh) override;

private:
    Hole hole;
};

} // namespace Pellory
