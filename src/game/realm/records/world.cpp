#include "game/realm/records/world.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Pellory {

void WorldMeta::Describe(Fields<WorldMeta>& fields) {
    fields.Add("filename", &WorldMeta::filename);
}

int World::GetSegmentId(int x, int y, bool forceInRange) const {
    const bool isInside = 0 <= x && x < width && 0 <= y && y < height;
    if (!HasSegments() || (!isInside && !forceInRange))
        return -1;
    const int column = Divide(Clamp(x, 0, width - 1), segmentSize);
    const int row = Divide(Clamp(y, 0, height - 1), segmentSize);
    return row * SegmentsPerRow() + column;
}

HashSet<int> World::GetSegmentIds(int minX, int minY, int maxX, int maxY) const {
    if (!HasSegments())
        return {};
    const int first = GetSegmentId(minX, minY, true);
    const int last = GetSegmentId(maxX, maxY, true);
    const int perRow = SegmentsPerRow();
    HashSet<int> ids;
    for (int row = Divide(first, perRow); row <= last / perRow; ++row) {
        for (int column = first % perRow; column <= last % perRow; ++column)
            ids.Add(row * perRow + column);
    }
    return ids;
}

void World::UpdateFromObject(const World& other) {
    World updated = other;
    if (!other.meta)
        updated.meta = meta;
    if (!other.biomes)
        updated.biomes = biomes;
    *this = std::move(updated);
}

bool World::HasSegments() const {
    return segmentSize > 0 && width >= segmentSize && height > 0;
}

int World::SegmentsPerRow() const {
    return Divide(width, segmentSize);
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
