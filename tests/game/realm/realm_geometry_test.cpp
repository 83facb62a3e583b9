/*
 * Checks the arithmetic on tiles, ranges, paths and world segments with plain values, without a
 * store or a scene. Ranges are written as lowest x, highest x, lowest y, highest y. The last test
 * covers merging a newer world record into an older one.
 */
#include "game/realm/records/realm_range.h"
#include "game/realm/records/world.h"
#include "runtime/fields.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;

TEST(RealmCoordinate, SurvivesPacking) {
    // x fills the upper 16 bits and y the lower 16 in two's complement: 3 gives 0x0003 and -2
    // gives 0xFFFE. Both must therefore lie between -32768 and 32767.
    EXPECT_EQ(RealmCoordinate::IndexFromCoordinates(3, -2), 0x0003FFFE);
    for (const RealmCoordinate tile : {RealmCoordinate::Empty(), {-1, 5}, {3, -2}, {32767, -32768}})
        EXPECT_EQ(RealmCoordinate::CoordinatesFromIndex(tile.ToIndex()), tile);
}

TEST(RealmRange, IncludesItsEdges) {
    const RealmRange low{0, 4, 0, 4};
    const RealmRange high{4, 8, 4, 9};
    EXPECT_TRUE(low.Intersects(high));
    EXPECT_FALSE(low.ExclusiveIntersects(high));
    EXPECT_EQ(RealmRange::Intersect(low, high).Count(), 1);
    EXPECT_FALSE(RealmRange::Intersect(low, RealmRange::Shift(high, 1, 0)).IsValid());
    EXPECT_EQ(RealmRange::Union(low, high), RealmRange::Extend(low, 0, 4, 0, 5));
    EXPECT_EQ(RealmRange::Invalid().Count(), 0);
    EXPECT_FALSE(RealmCoordinate::Empty().IsInRange(RealmRange::Invalid()));
}

TEST(RealmMath, FindsWhereAPathMeetsASegmentOrARange) {
    EXPECT_TRUE(RealmMath::Intersect({0, 0}, {4, 4}, {0, 4}, {4, 0}));
    EXPECT_TRUE(RealmMath::Intersect({0, 0}, {4, 4}, {4, 0}, {0, 4}));
    EXPECT_TRUE(RealmMath::Intersect({0, 0}, {2, 0}, {2, 0}, {2, 5}));
    EXPECT_FALSE(RealmMath::Intersect({0, 0}, {1, 0}, {2, 0}, {2, 5}));
    // Two stretches of the same line don't count as meeting, although these overlap from x = 2 to
    // x = 4.
    EXPECT_FALSE(RealmMath::Intersect({0, 0}, {4, 0}, {2, 0}, {6, 0}));
    EXPECT_TRUE(RealmMath::Intersect({0, 0}, {10, 0}, RealmRange{4, 6, -1, 1}));
    EXPECT_FALSE(RealmMath::Intersect({0, 0}, {10, 0}, RealmRange{5, 5, 0, 0}));
}

TEST(World, NumbersItsSegmentsRowByRow) {
    const auto world = FromJson<Ref<World>>(R"({"width": 1000, "height": 800, "segment_size": 100})");
    // A row has 1000 / 100 = 10 segments. x = 250 lies in column 2 and y = 730 in row 7, which
    // gives 7 * 10 + 2 = 72.
    EXPECT_EQ(world->GetSegmentId(250, 730), 72);
    EXPECT_EQ(world->GetSegmentId(5, 800), -1);
    EXPECT_EQ(world->GetSegmentId(1000, -3, /*forceInRange=*/true), 9);
    EXPECT_THAT(world->GetSegmentIds(150, 150, 350, 250).ToVector(), ElementsAre(11, 12, 13, 21, 22, 23));
    EXPECT_THAT(world->GetSegmentIds(-50, -50, 50, 50).ToVector(), ElementsAre(0));
    world->segmentSize = 0;
    EXPECT_EQ(world->GetSegmentId(1, 1), -1);
    // None of these sizes divides the width of 1000, and 2000 is larger than the world. Both
    // methods still have to agree on the number of segments in a row.
    for (const int size : {300, 640, 2000}) {
        world->segmentSize = size;
        EXPECT_TRUE(world->GetSegmentIds(850, 500, 950, 700).Contains(world->GetSegmentId(940, 690))) << size;
    }
}

TEST(World, KeepsWhatAnUpdateLeavesOut) {
    const auto world = FromJson<Ref<World>>(R"({"name": "Old", "meta": {"filename": "map"}, "biomes": {"park": 1}})");
    // A field that is absent from the update, such as `meta`, keeps its old value, while one that
    // is present but empty replaces it.
    world->UpdateFromObject(*FromJson<Ref<World>>(R"({"name": "New", "biomes": {}})"));
    EXPECT_EQ(world->name, "New");
    EXPECT_EQ(world->meta->filename, "map");
    EXPECT_TRUE(world->biomes->IsEmpty());
}

} // namespace
} // namespace Pellory
