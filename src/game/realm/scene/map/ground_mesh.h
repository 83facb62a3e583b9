#pragma once

#include "engine/render/mesh_builder.h"
#include "engine/render/renderer.h"
#include "runtime/fields.h"

namespace Pellory {

struct CityGround;

/// Rows of signs, one for each tile, from the north.
struct TileRows {
    char At(int column, int rowFromSouth) const;

    std::vector<std::string> rows;
};

/// Draws grounds over a square of tiles, in as few triangles as their outlines allow.
class GroundMesh {
public:
    /// Adds what lies from `first` on, `size` tiles each way. The mesh begins at the first one's corner.
    static void Add(MeshBuilder& mesh, const CityGround& ground, const TileRows& tiles, Vector2Int first, int size);
};

/// A mesh that is made once.
class FixedMeshRenderer final : public Renderer {
public:
    void SetMesh(MeshBuilder value);

    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;
    std::optional<Bounds> LocalBounds() const override { return bounds; }

    static void Describe(Fields<FixedMeshRenderer>& fields) { fields.Inherit<Renderer>(); }

private:
    MeshBuilder fixed;
    std::optional<Bounds> bounds;
};

} // namespace Pellory
