#pragma once

#include "ui/effects/vertex_effect.h"

namespace Nuvo {

/// Bends a graphic, so that it follows a circle around a centre below it.
class ArcMeshEffect : public VertexEffect {
public:
    static void Describe(Fields<ArcMeshEffect>& fields);

private:
    void ModifyVertex(Vertex& vertex, const Rect& bounds) const override;

    float radius = 100;
    /// The angle that the width of the rectangle spans, in degrees.
    float wrapAngle = 90;
    /// If true, the centre of the circle lies `radius` below the pivot. If false, it lies at the pivot.
    bool offsetByRadius = true;
};

} // namespace Nuvo
