#pragma once

#include "ui/effects/vertex_effect.h"

namespace Nuvo {

/// Writes a border colour, the settings of an animation and the position in the graphic into each vertex, as a shader
/// would need them. The engine has no shaders, so the picture doesn't change.
class UV2Mapper : public VertexEffect {
public:
    float GetAnimationSpeed() const { return animationSpeed; }
    /// Sets the speed, and limits it to the range from 0 to 1.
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
