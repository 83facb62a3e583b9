#pragma once

#include "engine/render/mesh_builder.h"

namespace Nuvo {

/// Cuts every triangle wherever its position along `axis` equals one of the rising `stops`. The new
/// vertices are white. Without stops the mesh stays as it is.
void SplitTrianglesAtGradientStops(MeshBuilder& mesh, std::span<const float> stops, int axis);

} // namespace Nuvo
