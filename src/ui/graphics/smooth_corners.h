#pragma once

#include "engine/render/mesh_builder.h"

namespace Nuvo {

/// The radii of the corners in this order: top left, top right, bottom right, bottom left.
using CornerRadii = std::array<float, 4>;

/// Fills `mesh` with a rectangle that has anti-aliased round corners. The radii are limited to half the shorter side.
void FillSmoothRoundedRect(MeshBuilder& mesh, const Rect& rect, const CornerRadii& radii, Color32 color,
                           float pixelsPerUnit);

/// Adds a fading rim to the slanted edges of a mesh, so that they look anti-aliased. The vertices of the mesh must form
/// a convex outline in clockwise order.
void FeatherOutline(MeshBuilder& mesh, float width);

} // namespace Nuvo
