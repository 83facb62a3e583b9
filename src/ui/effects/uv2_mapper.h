#pragma once

#include "ui/effects/vertex_effect.h"

namespace Nuvo {

/// Writes a border colour into the normal, animation settings into the tangent, and the vertex's
/// place, in heights, into `uv1`.
class UV2Mapper : public VertexEffect {
public:
    float GetAnimationSpeed() const { return animationSpeed; }
    /// From 0 to 1.
    void SetAnimationSpeed(float speed);

    static void Describe(Fields<UV2Mapper>& fields);

private:
    void ModifyVertex(Vertex& vertex, const Rect& bounds) const override;

    Color borderColor = Color::White();
    float highlightAlpha = 0.2f;
    float overlayAmount = 0.4f;
    float animationSpeed = 0;
};

} // namespace Nuvo
