#pragma once

#include "engine/canvas/image.h"
#include "ui/graphics/smooth_corners.h"

namespace Nuvo {

/// A sprite, stretched over its rectangle and cut to round corners without a mask. The image's type,
/// fill and aspect play no part.
///
///     <RoundedCornerImage sprite="Heroes/Ada" radius="24 24 0 0"/>
class RoundedCornerImage : public Image {
public:
    static void Describe(Fields<RoundedCornerImage>& fields);

protected:
    void FillMesh(MeshBuilder& mesh) override;

private:
    CornerRadii Radii() const;
    std::vector<Vector2> RoundedOutline() const;
    std::vector<Vector2> SpriteBox() const;
    Vector2 UvAt(Vector2 point) const;

    // These three are for all corners, or for each, clockwise from the top left.

    Vector4 cornerRadiiAbsolute;
    /// Fractions of the shorter side.
    Vector4 cornerRadiiRelative;
    /// Points on an arc, with its ends. Fewer than two make a corner sharp.
    Vector4 cornerRadiiVertexCount{24, 24, 24, 24};

    bool useRelativeRadii = false;
    bool useOffsetUVs = false;
    /// The part of the sprite that is shown: its least x and y, then its greatest.
    Vector4 offsetUVs{0, 0, 1, 1};
    /// Anti-aliased.
    bool smooth = true;
};

} // namespace Nuvo
