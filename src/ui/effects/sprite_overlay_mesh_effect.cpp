#include "ui/effects/sprite_overlay_mesh_effect.h"

#include "foundation/utility/property_utility.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {

void SpriteOverlayMeshEffect::SetOverlayOffset(float value) {
    if (PropertyUtility::SetStruct(overlayOffset, value))
        SetVerticesDirty();
}

void SpriteOverlayMeshEffect::ModifyVertex(Vertex& vertex, const Rect& bounds) const {
    const float aspect = AspectOf(bounds);
    const float runUp = edgeBuffer + 1;
    const float start = (aspect + runUp) * Clamp01(overlayOffset) - runUp;
    vertex.uv1.x = PlaceIn(bounds, vertex).x * aspect - start;
    vertex.uv1.y = aspect;
}

void SpriteOverlayMeshEffect::Describe(Fields<SpriteOverlayMeshEffect>& fields) {
    fields.Add("edgeBuffer", &SpriteOverlayMeshEffect::edgeBuffer)
        .Add("overlayOffset", &SpriteOverlayMeshEffect::overlayOffset);
}

} // namespace Nuvo
