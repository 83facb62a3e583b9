#pragma once

#include "engine/canvas/graphic.h"

namespace Pellory {

/// Covers its rectangle with its colour, but for a round hole with a soft edge.
class VignetteOverlay : public Graphic {
public:
    struct Hole {
        bool operator==(const Hole&) const = default;

        /// From the middle of the rectangle.
        Vector2 center;
        /// Clear within the first, and fully coloured beyond the second.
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
