#pragma once

#include "ui/effects/vertex_effect.h"

namespace Nuvo {

/// For a bright stripe that moves over a graphic: writes the position of the stripe into the `uv1` of each vertex, as a
/// shader would need it. The engine has no shaders, so the stripe isn't drawn.
class SpriteOverlayMeshEffect : public VertexEffect {
public:
    /// The position of the bright stripe that moves over the graphic. At 0 it is to the left of the graphic, and at 1
    /// to the right of it.
    float OverlayOffset() const { return overlayOffset; }
    void SetOverlayOffset(float value);

    static void Describe(Fields<SpriteOverlayMeshEffect>& fields);

private:
    void ModifyVertex(Vertex& vertex, const Rect& bounds) const override;

    float extraStripeWidth = 0;
    float overlayOffset = 0;
};

} // namespace Nuvo
