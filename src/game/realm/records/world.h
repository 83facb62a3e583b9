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

/// One world. Its map is divided into square segments, which are numbered row by row from the bottom left.
struct World : Object {
    int gameId = 0;
    int worldId = 0;
    std::string name;
    std::string subname;
    int segmentSize = 0;
    int width = 0;
    int height = 0;
    Ref<WorldMeta> meta;
    /// Maps the names of biomes to their ids.
    std::optional<Dictionary<std::string, int>> biomes;

    /// Whether the server has sent the world's size and the size of its segments. Otherwise the client can neither
    /// fetch nor show any part of the world.
    bool HasSegments() const;
    /// Returns the id of the segment that contains the tile. For a tile outside the world, this returns -1 or, if
    /// `forceInRange` is set, the id of the nearest segment.
    int GetSegmentId(int x, int y, bool forceInRange = false) const;
    /// Returns the ids of the segments that a rectangle of tiles touches. Coordinates outside the world are clamped to
    /// its edges.
    HashSet<int> GetSegmentIds(int minX, int minY, int maxX, int maxY) const;

    /// Copies all members of `other`. If `other` has no `meta` or no `biomes`, the current values of these members
    /// stay.
    void UpdateFromObject(const World& other);

    static void Describe(Fields<World>& fields);
};

/// A tag that a world has for a limited time. Some tags tell how mature the world is.
struct WorldTag : Object {
    int gameId = 0;
    int worldId = 0;
    std::string tag;
    double startDate = 0;
    double endDate = 0;

    static void Describe(Fields<WorldTag>& fields);
};

/// A world to which players can move their home.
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
