#pragma once

#include "engine/canvas/mesh_effect.h"

namespace Nuvo {

/// The rectangle that the positions span; of no size without any.
Rect GetBounds(std::span<const Vertex> vertices);

/// A mesh effect that gives each vertex new values and leaves the triangles as they are.
class VertexEffect : public MeshEffect {
public:
    void ModifyMesh(MeshBuilder& mesh) final;

protected:
    /// `bounds` are those of the mesh before any change.
    virtual void ModifyVertex(Vertex& vertex, const Rect& bounds) const = 0;

    /// Where a vertex lies, from 0 to 1 along each axis.
    static Vector2 PlaceIn(const Rect& bounds, const Vertex& vertex);
    static float AspectOf(const Rect& bounds) { return bounds.height > 0 ? bounds.width / bounds.height : 0; }
};

} // namespace Nuvo
