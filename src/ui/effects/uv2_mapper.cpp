#include "ui/effects/uv2_mapper.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {

void UV2Mapper::SetAnimationSpeed(float speed) {
    animationSpeed = Clamp01(speed);
    if (const Handle<Graphic> graphic = GetComponent<Graphic>())
        graphic->SetAllDirty();
}

void UV2Mapper::ModifyVertex(Vertex& vertex, const Rect& bounds) const {
    const Vector2 relativePosition = PositionWithin(bounds, vertex);
    // These values and `uv1` are for a shader that this client doesn't have, so they don't change the picture. The
    // shader would need the speed twice.
    vertex.normal = {borderColor.r, borderColor.g, borderColor.b};
    vertex.tangent = {animationSpeed, overlayAmount, animationSpeed, highlightAlpha};
    vertex.uv1.x = AspectOf(bounds) * relativePosition.x;
    vertex.uv1.y = relativePosition.y;
}

void UV2Mapper::Describe(Fields<UV2Mapper>& fields) {
    fields.Add("borderColor", &UV2Mapper::borderColor)
        .Add("highlightAlpha", &UV2Mapper::highlightAlpha)
        .Add("overlayAmount", &UV2Mapper::overlayAmount)
        .Add("animationSpeed", &UV2Mapper::animationSpeed);
}

} // namespace Nuvo
