#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/map/city_palette.h"
#include "game/realm/scene/map/ground_mesh.h"
#include "runtime/fields.h"
#include "runtime/random.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

/// Draws the ground of a block, and things such as trees on it.
class CityScenery final : public Component {
public:
    static void Describe(Fields<CityScenery>& fields);

protected:
    void OnCreate() override;

private:
    /// The ground is divided into squares with sides of this many tiles. Squares outside the camera's view aren't
    /// drawn.
    static constexpr int patchSize = 4;

    void AddLawn(float size);
    void AddPatch(const TileRows& tiles, Vector2Int firstTile);
    void AddThings(const TileRows& tiles, int row);
    void AddRenderer(Vector3 position, Vector3 rotation, int order, MeshBuilder mesh);

    /// Says what is on each tile of the block, with one character per tile, as in `MapSource::tiles`. Rows of tiles are
    /// separated by spaces. Also contains the tiles around the block, because roads and other ground continue there.
    std::string tileCharacters;
    Ref<CityPalette> palette;
    /// The angle by which trees and other things are tilted, so that they face the camera. In degrees.
    float tilt = 0;
};

constexpr float tileSize = RealmUtility::TILE_SIZE;
constexpr int groundOrder = -100;
/// `tileCharacters` also contains a border of tiles around the block. This is the width of the border, in tiles.
constexpr int borderWidth = 1;

} // namespace

void CityScenery::OnCreate() {
    const TileRows tiles{Split(tileCharacters, " ", SplitOptions::RemoveEmpty)};
    // `tiles` also contains the tiles around the block, because roads continue there.
    const int size = static_cast<int>(tiles.rows.size()) - 2 * borderWidth;
    AddLawn(static_cast<float>(size) * tileSize);
    for (int y = 0; y < size; y += patchSize) {
        for (int x = 0; x < size; x += patchSize)
            AddPatch(tiles, {x, y});
    }
    // Trees, lamps and the like are drawn by row, so that the nearer ones cover those behind them.
    for (int row = 0; row < size; ++row)
        AddThings(tiles, row);
}

void CityScenery::AddLawn(float size) {
    // Overlaps with the lawns of the neighbouring blocks, so that there are no gaps between them.
    constexpr float overlap = 0.5f;
    const Color32 color = Color32::From(palette->lawn);
    const float minimum = -overlap, maximum = size + overlap;
    MeshBuilder mesh;
    mesh.AddQuad({Vertex{{minimum, 0, minimum}, color}, Vertex{{minimum, 0, maximum}, color},
                  Vertex{{maximum, 0, maximum}, color}, Vertex{{maximum, 0, minimum}, color}});
    AddRenderer(/*position=*/{}, /*rotation=*/{}, groundOrder - 1, std::move(mesh));
}

void CityScenery::AddPatch(const TileRows& tiles, Vector2Int firstTile) {
    MeshBuilder mesh;
    // `tiles` begins with the border, whereas `firstTile` counts from the corner of the block.
    const Vector2Int firstTileFromBorder = firstTile + Vector2Int{borderWidth, borderWidth};
    for (const CityGround& ground : palette->grounds)
        GroundMesh::Add(mesh, ground, tiles, firstTileFromBorder, patchSize);
    AddRenderer(Vector3{static_cast<float>(firstTile.x), 0, static_cast<float>(firstTile.y)} * tileSize,
                /*rotation=*/{}, groundOrder, std::move(mesh));
}

/// Adds the things on one row of tiles. They share a renderer, because all of them are equally far from the camera.
void CityScenery::AddThings(const TileRows& tiles, int row) {
    // `row` counts from the bottom of the block. `tiles` has a character for each tile and begins with the top row. It
    // also contains the tiles around the block, which get no things here.
    const std::string& rowCharacters = tiles.rows.at(tiles.rows.size() - 1 - borderWidth - row);
    // With this seed, the things are at the same places each time that the block is loaded.
    Random random(std::hash<std::string>()(rowCharacters) + row);
    MeshBuilder mesh;
    for (size_t column = borderWidth; column + borderWidth < rowCharacters.size(); ++column) {
        for (const CityThing& thing : palette->things) {
            if (thing.characters.find(rowCharacters[column]) == std::string::npos ||
                random.NextDouble() >= thing.chance)
                continue;
            const Ref<Sprite>& sprite = thing.sprites.at(random.Range(0, static_cast<int>(thing.sprites.size())));
            const float x = (static_cast<float>(column - borderWidth) + 0.5f) * tileSize +
                            random.Range(-1.0f, 1.0f) * thing.scatter.x;
            const float y = random.Range(-1.0f, 1.0f) * thing.scatter.y;
            mesh.UseTexture(sprite->GetTexture());
            mesh.AddQuad({x - thing.size.x / 2, y, thing.size.x, thing.size.y}, {255, 255, 255, 255});
        }
    }
    if (mesh.VertexCount() > 0)
        AddRenderer({0, 0, (static_cast<float>(row) + 0.5f) * tileSize}, {tilt, 0, 0}, /*order=*/0, std::move(mesh));
}

void CityScenery::AddRenderer(Vector3 position, Vector3 rotation, int order, MeshBuilder mesh) {
    const Handle<SceneNode> node = SceneNode::Create("Scenery", &Node());
    node->SetLocalPosition(position);
    node->SetLocalEulerAngles(rotation);
    const Handle<FixedMeshRenderer> renderer = node->AddComponent<FixedMeshRenderer>();
    renderer->SetSortingOrder(order);
    renderer->SetMesh(std::move(mesh));
}

void CityScenery::Describe(Fields<CityScenery>& fields) {
    fields.Add("tiles", &CityScenery::tileCharacters)
        .Add("palette", &CityScenery::palette)
        .Add("tilt", &CityScenery::tilt);
}

const Registration cityScenery([](TypeRegistry& types) { types.Add<CityScenery>(); });

} // namespace Pellory
