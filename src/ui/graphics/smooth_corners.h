#pragma once

#include "engine/render/mesh_builder.h"

namespace Nuvo {

/// Top left, top right, bottom right, bottom left.
using CornerRadii = std::array<float, 4>;

/// Makes `mesh` a rectangle whose round corners are anti-aliased: upright quads, of which the corners
/// show a disc drawn at the size they have on the screen. A radius stops at half the shorter side.
void FillSmoothRoundedRect(MeshBuilder& mesh, const Rect& rect, CornerRadii radii, Color32 color, float pixelsPerUnit);

/// Adds a rim of that width, fading outward, along the slanting edges of a mesh whose vertices are a
/// clockwise convex outline.
void FeatherOutline(MeshBuilder& mesh, float width);

} // namespace Nuvo
