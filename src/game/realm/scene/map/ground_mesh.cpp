#include "game/realm/scene/map/ground_mesh.h"

#include "engine/data/type_registry.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/map/city_palette.h"

#include <algorithm>
#include <numbers>

namespace Pellory {
namespace {

constexpr float halfTile = RealmUtility::TILE_SIZE / 2;
constexpr int arcSteps = 3;

/// Calculates which part of a tile one kind of ground covers.
class Outline {
public:
    Outline(const CityGround& ground, const TileRows& tiles)
        : ground(ground), tiles(tiles), border(halfTile - ground.inset) {}

    bool Covers(Vector2Int tile) const { return ground.characters.find(tiles.At(tile.x, tile.y)) != std::string::npos; }

    /// Whether the ground has neither an inner nor an outer corner on this tile.
    bool IsRectangle(Vector2Int tile) const {
        return std::ranges::all_of(corners, [&](const Corner& corner) {
            const Neighbours neighbours = NeighboursAt(tile, corner);
            return !neighbours.FormInnerCorner() && !neighbours.FormOuterCorner();
        });
    }

    Rect RectangleOf(Vector2Int tile) const {
        const auto extentTo = [&](Vector2Int direction) { return Covers(tile + direction) ? halfTile : border; };
        return Rect::FromMinMax({-extentTo({-1, 0}), -extentTo({0, -1})}, {extentTo({1, 0}), extentTo({0, 1})});
    }

    /// Returns the outline of the ground on this tile, relative to the middle of the tile and counterclockwise.
    std::vector<Vector2> PolygonOf(Vector2Int tile) const {
        std::vector<Vector2> points;
        for (const Corner& corner : corners) {
            const Neighbours neighbours = NeighboursAt(tile, corner);
            const auto addPoint = [&](float alongU, float alongV) {
                points.push_back(corner.u.ToFloat() * alongU + corner.v.ToFloat() * alongV);
            };
            if (neighbours.FormInnerCorner())
                AddArc([&](float cos, float sin) {
                    addPoint(halfTile - ground.inset * sin, halfTile - ground.inset * cos);
                });
            else if (neighbours.FormOuterCorner())
                AddArc([&](float cos, float sin) {
                    addPoint(border - ground.radius * (1 - cos), border - ground.radius * (1 - sin));
                });
            else
                addPoint(neighbours.isUCovered ? halfTile : border, neighbours.isVCovered ? halfTile : border);
        }
        return points;
    }

private:
    /// The corner of a tile between its edges in the directions `u` and `v`.
    struct Corner {
        Vector2Int u;
        Vector2Int v;
    };
    static constexpr std::array<Corner, 4> corners{
        {{{1, 0}, {0, 1}}, {{0, 1}, {-1, 0}}, {{-1, 0}, {0, -1}}, {{0, -1}, {1, 0}}}};

    /// Says for one corner of a tile whether the ground continues on the neighbouring tiles in the directions `u` and
    /// `v`, and on the tile between these two.
    struct Neighbours {
        bool isUCovered;
        bool isVCovered;
        bool isDiagonalCovered;

        bool FormInnerCorner() const { return isUCovered && isVCovered && !isDiagonalCovered; }
        bool FormOuterCorner() const { return !isUCovered && !isVCovered; }
    };

    Neighbours NeighboursAt(Vector2Int tile, const Corner& corner) const {
        return {Covers(tile + corner.u), Covers(tile + corner.v), Covers(tile + corner.u + corner.v)};
    }

    /// Calls `addPoint` with the cosine and the sine of several angles from 0 to 90 degrees.
    template <class AddPoint>
    static void AddArc(AddPoint addPoint) {
        for (int step = 0; step <= arcSteps; ++step) {
            const float angle = std::numbers::pi_v<float> / 2 * static_cast<float>(step) / arcSteps;
            addPoint(std::cos(angle), std::sin(angle));
        }
    }

    const CityGround& ground;
    const TileRows& tiles;
    /// The distance from the middle of a tile to the border of the ground, where the ground ends on this tile.
    float border;
};

/// Returns by how many world units the pieces of a ground are extended, so that there are no gaps between them. Where
/// several grounds lie on top of each other, the upper ones have a larger `inset`. Their pieces are extended more,
/// so that the lower ground can't show between them.
float OverlapOf(const CityGround& ground) {
    return 0.04f + 0.08f * ground.inset;
}

void AddRectangle(MeshBuilder& mesh, const Rect& rect, Color32 color, float overlap) {
    const auto extend = [](float edge, float distance) {
        // At the border of a tile, the ground usually continues on the next one, and the two pieces must overlap.
        const bool isAtTileBorder = std::fmod(edge, RealmUtility::TILE_SIZE) == 0;
        return isAtTileBorder ? edge + distance : edge;
    };
    const float left = extend(rect.x, -overlap), right = extend(rect.XMax(), overlap);
    const float bottom = extend(rect.y, -overlap), top = extend(rect.YMax(), overlap);
    // Slanted edges are only smoothed if the corners have texture coordinates.
    const auto corner = [&](float x, float z, Vector4 uv) { return Vertex{{x, 0, z}, color, uv}; };
    mesh.AddQuad({corner(left, bottom, {0, 0}), corner(left, top, {0, 1}), corner(right, top, {1, 1}),
                  corner(right, bottom, {1, 0})});
}

/// Adds a polygon to the mesh of a square area of the map. Points on the edge of this area are moved outwards by
/// `overlap`, so that there is no gap between this mesh and that of the next area.
void AddFan(MeshBuilder& mesh, Vector2 middle, const std::vector<Vector2>& points, Color32 color, float areaSize,
            float overlap) {
    const auto extend = [&](float coordinate) {
        if (coordinate <= 0)
            return coordinate - overlap;
        return coordinate >= areaSize ? coordinate + overlap : coordinate;
    };
    const int center = mesh.AddVertex({middle.x, 0, middle.y}, color);
    for (const Vector2 point : points)
        mesh.AddVertex({extend(middle.x + point.x), 0, extend(middle.y + point.y)}, color);
    const int count = static_cast<int>(points.size());
    for (int i = 0; i < count; ++i)
        mesh.AddTriangle(center, center + 1 + i, center + 1 + (i + 1) % count);
}

/// Merges `next` into a rectangle that lies beside or below it. Returns false if no rectangle fits.
bool TryMerge(std::vector<Rect>& rectangles, const Rect& next) {
    for (Rect& rect : rectangles) {
        const bool isBeside = rect.XMax() == next.x && rect.y == next.y && rect.height == next.height;
        const bool isBelow = rect.YMax() == next.y && rect.x == next.x && rect.width == next.width;
        if (isBeside || isBelow) {
            rect = Rect::FromMinMax(rect.Min(), next.Max());
            return true;
        }
    }
    return false;
}

} // namespace

char TileRows::At(int column, int rowFromSouth) const {
    const int row = static_cast<int>(rows.size()) - 1 - rowFromSouth;
    return rows.at(row).at(column);
}

void GroundMesh::Add(MeshBuilder& mesh, const CityGround& ground, const TileRows& tiles, Vector2Int first, int size) {
    const Outline outline(ground, tiles);
    const Color32 color = Color32::From(ground.color);
    const float areaSize = static_cast<float>(size) * RealmUtility::TILE_SIZE;
    // Tiles with a corner of the ground are drawn as fans of triangles, and all others as rectangles. To avoid gaps,
    // rectangles reach a little into the next tile, and fans reach a little over the edge of this mesh.
    const float overlap = OverlapOf(ground);
    std::vector<Rect> rectangles;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const Vector2Int tile = first + Vector2Int{x, y};
            if (!outline.Covers(tile))
                continue;
            const Vector2 middle = Vector2Int{x, y}.ToFloat() * RealmUtility::TILE_SIZE + Vector2::One() * halfTile;
            if (!outline.IsRectangle(tile)) {
                AddFan(mesh, middle, outline.PolygonOf(tile), color, areaSize, overlap);
                continue;
            }
            const Rect rectInTile = outline.RectangleOf(tile);
            const Rect rectInArea = Rect::FromMinMax(rectInTile.Min() + middle, rectInTile.Max() + middle);
            if (!TryMerge(rectangles, rectInArea))
                rectangles.push_back(rectInArea);
        }
    }
    for (const Rect& rect : rectangles)
        AddRectangle(mesh, rect, color, overlap);
}

void FixedMeshRenderer::SetMesh(MeshBuilder value) {
    fixedMesh = std::move(value);
    Bounds box;
    for (const Vertex& vertex : fixedMesh.Vertices())
        box.Encapsulate(vertex.position);
    bounds = box;
    InvalidatePicture();
}

void FixedMeshRenderer::FillMesh(MeshBuilder& mesh, const Camera&) {
    mesh = fixedMesh;
}

const Registration groundMesh([](TypeRegistry& types) { types.Add<FixedMeshRenderer>(); });

} // namespace Pellory
