#pragma once

#include "engine/render/mesh_builder.h"
#include "engine/render/renderer.h"
#include "runtime/fields.h"

namespace Pellory {

struct CityGround;

/// The tiles of an area, with one character for each tile, as in `MapSource::tiles`. The first row is the northernmost.
struct TileRows {
    char At(int column, int rowFromSouth) const;

    std::vector<std::string> rows;
};

/// Creates the mesh of one kind of ground. To save triangles, it joins neighbouring tiles into rectangles.
class GroundMesh {
public:
    /// Adds the ground of a square area to `mesh`. The area begins at the tile `first`, and has a side of `size` tiles.
    /// The origin of the mesh is the bottom left corner of the area.
    static void Add(MeshBuilder& mesh, const CityGround& ground, const TileRows& tiles, Vector2Int first, int size);
};

/// Draws a ready-made mesh, which doesn't depend on the camera.
class FixedMeshRenderer final : public Renderer {
public:
    void SetMesh(MeshBuilder value);

    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;
    std::optional<Bounds> LocalBounds() const override { return bounds; }

    static void Describe(Fields<FixedMeshRenderer>& fields) { fields.Inherit<Renderer>(); }

private:
    MeshBuilder fixedMesh;
    std::optional<Bounds> bounds;
};

} // namespace Pellory
