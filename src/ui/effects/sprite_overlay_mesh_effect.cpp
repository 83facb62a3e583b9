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
    // `uv1` is for a shader that this client doesn't have, so the stripe isn't visible. It would move from the left of
    // the graphic, at the progress 0, to the right of it, at 1. All lengths are multiples of the graphic's height,
    // which is also the least width of the stripe.
    const float aspect = AspectOf(bounds);
    const float stripeWidth = extraStripeWidth + 1;
    const float progress = Clamp01(overlayOffset);
    const float stripeStart = (aspect + stripeWidth) * progress - stripeWidth;
    vertex.uv1.x = PositionWithin(bounds, vertex).x * aspect - stripeStart;
    vertex.uv1.y = aspect;
}

void SpriteOverlayMeshEffect::Describe(Fields<SpriteOverlayMeshEffect>& fields) {
    fields.Add("edgeBuffer", &SpriteOverlayMeshEffect::extraStripeWidth)
        .Add("overlayOffset", &SpriteOverlayMeshEffect::overlayOffset);
}

} // namespace Nuvo
