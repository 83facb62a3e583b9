/*
 * Maps tiles of a world to segment ids and merges newer world data into an existing record.
 * `GetSegmentId` treats its tile as a rectangle of one tile and leaves the arithmetic to
 * `GetSegmentIds`. Both check `HasSegments` first, because the arithmetic divides by the segment
 * size.
 */
#include "game/realm/records/world.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Pellory {

void WorldMeta::Describe(Fields<WorldMeta>& fields) {
    fields.Add("filename", &WorldMeta::filename);
}

int World::GetSegmentId(int x, int y, bool forceInRange) const {
    constexpr int noSegment = -1;
    const bool isInside = 0 <= x && x < width && 0 <= y && y < height;
    if (!HasSegments() || (!isInside && !forceInRange))
        return noSegment;
    // A rectangle of one tile yields exactly one id. Without the check of `HasSegments` above, the
    // set could be empty and `begin` couldn't be dereferenced.
    return *GetSegmentIds(x, y, x, y).begin();
}

HashSet<int> World::GetSegmentIds(int minX, int minY, int maxX, int maxY) const {
    if (!HasSegments())
        return {};
    // The upper limit is the last tile, not the width. With a width of 100 and segments of 10
    // tiles, x = 100 becomes 99 and lands in column 9, while column 10 doesn't exist.
    const auto columnOf = [this](int x) { return Clamp(x, 0, width - 1) / segmentSize; };
    const auto rowOf = [this](int y) { return Clamp(y, 0, height - 1) / segmentSize; };
    const int columnCount = width / segmentSize;
    HashSet<int> ids;
    for (int row = rowOf(minY); row <= rowOf(maxY); ++row) {
        // With the same sizes, the tile (25, 37) lies in column 2 and row 3, which gives the id 3
        // * 10 + 2 = 32.
        for (int column = columnOf(minX); column <= columnOf(maxX); ++column)
            ids.Add(row * columnCount + column);
    }
    return ids;
}

void World::UpdateFromObject(const World& other) {
    // Working on a copy leaves `other` unchanged and keeps the old `meta` and `biomes` readable
    // until `*this` is overwritten.
    World updated = other;
    if (!other.meta)
        updated.meta = meta;
    if (!other.biomes)
        updated.biomes = biomes;
    *this = std::move(updated);
}

bool World::HasSegments() const {
    return segmentSize > 0 && width > 0 && height > 0;
}

void World::Describe(Fields<World>& fields) {
    fields.Add("game_id", &World::gameId)
        .Add("world_id", &World::worldId)
        .Add("name", &World::name)
        .Add("subname", &World::subname)
        .Add("segment_size", &World::segmentSize)
        .Add("width", &World::width)
        .Add("height", &World::height)
        .Add("meta", &World::meta)
        .Add("biomes", &World::biomes);
}

void WorldTag::Describe(Fields<WorldTag>& fields) {
    fields.Add("game_id", &WorldTag::gameId)
        .Add("world_id", &WorldTag::worldId)
        .Add("tag", &WorldTag::tag)
        .Add("start_date", &WorldTag::startDate)
        .Add("end_date", &WorldTag::endDate);
}

void Shard::Describe(Fields<Shard>& fields) {
    fields.Add("id", &Shard::id)
        .Add("spawned_user_count", &Shard::spawnedUserCount)
        .Add("maximum_transfer_power", &Shard::maximumTransferPower)
        .Add("maximum_transfer_townhall_level", &Shard::maximumTransferTownhallLevel)
        .Add("name", &Shard::name)
        .Add("subname", &Shard::subname)
        .Add("pvp_rating", &Shard::pvpRating);
}

void Shards::Describe(Fields<Shards>& fields) {
    fields.Add("shards", &Shards::shards);
}

} // namespace Pellory
