#pragma once

#include "engine/render/mesh_builder.h"

namespace Nuvo {

/// Cuts all triangles of the mesh at the `stops`, which are positions along `axis` in ascending order. The vertices
/// that this adds are white. Does nothing if there are no stops.
void SplitTrianglesAtGradientStops(MeshBuilder& mesh, std::span<const float> stops, int axis);

} // namespace Nuvo
