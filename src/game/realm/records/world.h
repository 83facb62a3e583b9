#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"

namespace Pellory {

struct WorldMeta : Object {
    /// The name of the map asset.
    std::string filename;

    static void Describe(Fields<WorldMeta>& fields);
};

/// One realm. It is cut into square segments, numbered row by row from the bottom left.
struct World : Object {
    int gameId = 0;
    int worldId = 0;
    std::string name;
    std::string subname;
    int segmentSize = 0;
    int width = 0;
    int height = 0;
    Ref<WorldMeta> meta;
    /// Biome ids by name.
    std::optional<Dictionary<std::string, int>> biomes;

    /// False for one whose size or segments the server has left out. Nothing of it can be asked for or shown.
    bool HasSegments() const;
    /// For a tile outside the world: -1, or with `forceInRange` the nearest segment.
    int GetSegmentId(int x, int y, bool forceInRange = false) const;
    /// The segments that a rectangle of tiles touches, once it is clamped into the world.
    HashSet<int> GetSegmentIds(int minX, int minY, int maxX, int maxY) const;

    /// Takes the other's members, but keeps `meta` and `biomes` where it has none.
    void UpdateFromObject(const World& other);

    static void Describe(Fields<World>& fields);
};

/// A tag that a world carries for a time, such as its maturity.
struct WorldTag : Object {
    int gameId = 0;
    int worldId = 0;
    std::string tag;
    double startDate = 0;
    double endDate = 0;

    static void Describe(Fields<WorldTag>& fields);
};

/// A realm that a city can be transferred to.
struct Shard : Object {
    int id = 0;
    int spawnedUserCount = 0;
    std::optional<int> maximumTransferPower;
    std::optional<int> maximumTransferTownhallLevel;
    std::string name;
    std::string subname;
    std::string pvpRating;

    static void Describe(Fields<Shard>& fields);
};

struct Shards : Object {
    std::vector<Ref<Shard>> shards;

    static void Describe(Fields<Shards>& fields);
};

} // namespace Pellory
