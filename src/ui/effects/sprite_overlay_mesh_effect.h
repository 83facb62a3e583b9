#pragma once

#include "ui/effects/vertex_effect.h"

namespace Nuvo {

/// Writes where a sheen lies into `uv1`: x is the vertex's distance from it in heights, y the aspect ratio.
class SpriteOverlayMeshEffect : public VertexEffect {
public:
    /// From 0 to 1 the sheen sweeps from before the left edge to past the right one.
    float OverlayOffset() const { return overlayOffset; }
    void SetOverlayOffset(float value);

    static void Describe(Fields<SpriteOverlayMeshEffect>& fields);

private:
    void ModifyVertex(Vertex& vertex, const Rect& bounds) const override;

    float edgeBuffer = 0;
    float overlayOffset = 0;
};

} // namespace Nuvo
