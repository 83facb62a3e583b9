#pragma once

#include "engine/canvas/image.h"
#include "ui/graphics/smooth_corners.h"

namespace Nuvo {

/// A sprite with rounded corners that needs no mask. It is stretched over the whole rectangle, so the settings for the
/// image's type, fill and aspect have no effect.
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
    std::vector<Vector2> SpriteCorners() const;
    Vector2 UvAt(Vector2 point) const;

    // Each of the next three fields has one value per corner, clockwise from the top left. In XML, a single number
    // stands for all corners.

    Vector4 cornerRadiiAbsolute;
    /// The radii in fractions of the image's shorter side. They are used if `useRelativeRadii` is true.
    Vector4 cornerRadiiRelative;
    /// The number of points on the arc of each corner, including both ends. A corner with fewer than two points isn't
    /// rounded.
    Vector4 cornerRadiiVertexCount{24, 24, 24, 24};

    bool useRelativeRadii = false;
    bool useOffsetUVs = false;
    /// The part of the sprite that is shown if `useOffsetUVs` is true: its left, bottom, right and top edge, in
    /// fractions of the sprite's size.
    Vector4 offsetUVs{0, 0, 1, 1};
    /// Whether the corners are anti-aliased.
    bool smooth = true;
};

} // namespace Nuvo
