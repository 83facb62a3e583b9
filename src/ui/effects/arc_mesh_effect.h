#pragma once

#include "ui/effects/vertex_effect.h"

namespace Nuvo {

/// Wraps a graphic's width round a circle whose centre lies `radius` below it.
class ArcMeshEffect : public VertexEffect {
public:
    static void Describe(Fields<ArcMeshEffect>& fields);

private:
    void ModifyVertex(Vertex& vertex, const Rect& bounds) const override;

    float radius = 100;
    /// The degrees that the rectangle's width takes.
    float wrapAngle = 90;
    /// Otherwise the pivot is the circle's centre.
    bool offsetByRadius = true;
};

} // namespace Nuvo
