#pragma once

#include "engine/scene/component.h"
#include "game/realm/scene/map/ground_mesh.h"

namespace Pellory {

struct CityPalette;

/// Draws a block's ground, and what stands on it, from the signs of the map's source.
class CityScenery final : public Component {
public:
    static void Describe(Fields<CityScenery>& fields);

protected:
    void OnCreate() override;

private:
    /// In tiles, along the side of what is drawn, or left out, as one.
    static constexpr int patchSize = 4;

    void AddLawn(float size);
    void AddPatch(const TileRows& tiles, Vector2Int first);
    void AddThings(const TileRows& tiles, int row);
    void AddRenderer(Vector3 position, Vector3 rotation, int order, MeshBuilder mesh);

    /// Rows from the north, with a margin of one tile all round for what goes on in the next blocks.
    std::string tileSigns;
    Ref<CityPalette> palette;
    /// Downwards, in degrees, which makes the things face the camera.
    float tilt = 0;
};

} // namespace Pellory
