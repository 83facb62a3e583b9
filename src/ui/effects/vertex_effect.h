#pragma once

#include "engine/canvas/mesh_effect.h"

namespace Nuvo {

/// Returns the smallest rectangle that contains all vertices. It is empty if there are none.
Rect GetBounds(std::span<const Vertex> vertices);

/// Base of the mesh effects that change the values of the vertices, but not the triangles.
class VertexEffect : public MeshEffect {
public:
    void ModifyMesh(MeshBuilder& mesh) final;

protected:
    /// Changes one vertex of the mesh. `bounds` is the rectangle around all vertices, as they were before this effect.
    virtual void ModifyVertex(Vertex& vertex, const Rect& bounds) const = 0;

    /// Returns the position of a vertex within `bounds`, from 0 to 1 along each axis.
    static Vector2 PositionWithin(const Rect& bounds, const Vertex& vertex);
    static float AspectOf(const Rect& bounds) { return bounds.height > 0 ? bounds.width / bounds.height : 0; }
};

} // namespace Nuvo
