/*
 * Exercises the foundation's containers where they differ from plain maps and lists: when a value
 * is generated anew, who receives a resource, whether an emptied key stays, what an undo restores,
 * and which entry is evicted or dropped. A test builds its own container and takes it through one
 * sequence of calls, in which later expectations depend on the state that earlier calls left.
 */
#include "foundation/collections/lru_cache.h"
#include "foundation/collections/multi_map.h"
#include "foundation/collections/pair.h"
#include "foundation/collections/quad_tree.h"
#include "foundation/collections/queueable_request_resource.h"
#include "foundation/collections/undoable_dictionary.h"
#include "foundation/collections/versioned_lazy.h"
#include "runtime/value.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using testing::ElementsAre;

// Tiles are equal when their coordinates are, so several tiles at one position can't be told
// apart.
struct Tile {
    float x;
    float y;

    Vector2 GetQuadTreePosition() const { return {x, y}; }
    bool operator==(const Tile&) const = default;
};

TEST(VersionedLazy, GeneratesOnlyAfterAChangeOrAClear) {
    for (const bool clearOnInvalidate : {false, true}) {
        uint32_t version = 0;
        // The generator appends to the stale value, so the length of the text tells how many
        // generations built on one another. After a new version it gets "x" and makes "xx", or
        // gets an empty text if the stale value was cleared first.
        VersionedLazy<std::string> lazy([&] { return version; }, [](std::string stale) { return stale + "x"; },
                                        clearOnInvalidate);
        EXPECT_EQ(lazy.GetValue(), "x");
        EXPECT_EQ(lazy.GetValue(), "x");
        ++version;
        EXPECT_EQ(lazy.GetValue(), clearOnInvalidate ? "x" : "xx");
        lazy.Clear();
        EXPECT_EQ(lazy.GetValue(), "x");
    }
}

TEST(Pair, ServesAsAKey) {
    Dictionary<Pair<int, int>, int> cells;
    for (int i = 0; i < 100; ++i)
        cells.Add({i / 10, i % 10}, i);
    EXPECT_EQ(cells.At({3, 7}), 37);
    // The order of the two parts matters: {3, 7} holds 37, and {7, 3} holds 73.
    EXPECT_EQ(cells.At({7, 3}), 73);
}

TEST(QueueableRequestResource, RequestsWaitForTheFirstSupply) {
    QueueableRequestResource<Ref<Object>> slot;
    const Ref<Object> first = New<Object>(), second = New<Object>();
    std::vector<Ref<Object>> received;
    const auto receive = [&](Ref<Object> resource) { received.push_back(resource); };

    slot.RequestResource(receive);
    EXPECT_TRUE(received.empty());
    slot.SupplyResource(first);
    // A second supply doesn't replace the first unless it is forced, so the next request still
    // receives the first object.
    slot.SupplyResource(second);
    slot.RequestResource(receive);
    // Forcing replaces the resource without calling the earlier receivers again.
    slot.SupplyResource(second, true);
    slot.RequestResource(receive);
    slot.ClearResource();
    // After the clearing this request waits for a supply that never comes, so three objects arrive
    // and not four.
    slot.RequestResource(receive);
    EXPECT_THAT(received, ElementsAre(first, first, second));
}

TEST(MultiMap, AnEmptiedKeyStaysUnlessAskedToGo) {
    MultiMap<std::string, int> map;
    map.Add("a", 1);
    // A value is kept once per key. One removal is therefore enough after two additions.
    map.Add("a", 1);
    EXPECT_TRUE(map.Remove("a", 1));
    EXPECT_FALSE(map.ContainsValue("a", 1) || map.ContainsValue("b", 1));
    EXPECT_THAT(map.Keys(), ElementsAre("a"));
    // Returns false because the value has already gone, but still drops the empty key "a". That is
    // why "c" is the only key further down.
    EXPECT_FALSE(map.Remove("a", 1, true));

    // GetValues creates a missing key and returns its live collection, so this addition ends up in
    // the map.
    map.GetValues("c").Add(2);
    EXPECT_TRUE(map.ContainsValue("c", 2));
    map.Clear("c");
    EXPECT_THAT(map.Keys(), ElementsAre("c"));
    EXPECT_TRUE(map.At("c").IsEmpty());
}

TEST(UndoableDictionary, RevertsThroughNestedSavePoints) {
    UndoableDictionary<std::string, Value> context;
    context.Set("hero", nullptr);
    const int outer = context.GetSavePoint();
    // The key exists already with a null, and Add replaces that value.
    context.Add("hero", 1);
    context.Set("level", 2);
    const int inner = context.GetSavePoint();
    // Removals that find no such key or value record nothing, so the save point stays the same.
    EXPECT_FALSE(context.Remove("level", 3) || context.Remove("missing"));
    EXPECT_EQ(context.GetSavePoint(), inner);
    context.Clear();
    context.Set("level", 9);

    context.RevertToSavepoint(inner);
    EXPECT_EQ(context.At("hero"), 1);
    EXPECT_EQ(context.At("level"), 2);
    context.RevertToSavepoint(outer);
    // Reverting to the outer save point discarded the later history, so the inner one now lies
    // beyond its end.
    EXPECT_THROW(context.RevertToSavepoint(inner), ArgumentOutOfRangeError);
    EXPECT_THAT(context.Keys(), ElementsAre("hero"));
    EXPECT_TRUE(context.At("hero").IsNull());
}

TEST(LruCache, EvictsWhatWasNeitherReadNorWrittenForLongest) {
    LruCache<std::string, int> cache(2);
    cache.Add("a", 1);
    cache.Add("b", 2);
    // Reading "a" makes "b" the oldest entry, so adding "c" evicts "b".
    cache.GetValueOrDefault("a");
    cache.Add("c", 3);
    EXPECT_EQ(cache.GetValueOrDefault("b"), 0);
    // Writing "a" again replaces its value and makes it the newest, so "d" evicts "c".
    cache.Add("a", 4);
    cache.Add("d", 5);
    EXPECT_FALSE(cache.Remove("c"));
    EXPECT_EQ(cache.GetValueOrDefault("a"), 4);
    EXPECT_TRUE(cache.Remove("d"));
    EXPECT_EQ(cache.Count(), 1);
    EXPECT_THROW((LruCache<int, int>(0)), ArgumentOutOfRangeError);
}

TEST(QuadTree, ASplitOrdersByCellAndDropsWhatLiesOutside) {
    QuadTree<Tile> tree(4, {0, 0, 8, 8});
    // Areas include their lower edges but not their upper ones. So x = 8 lies outside the tree,
    // and a tile at 4 belongs to the upper or right cell.
    const Tile outside{8, 0}, centre{4, 4}, upperLeft{0, 4}, lowerLeft{1, 1}, lowerRight{4, 0};
    for (const Tile tile : {outside, centre, upperLeft, lowerLeft})
        tree.Insert(tile);
    EXPECT_THAT(tree.RetrieveObjectsInArea({8, 0, 1, 1}), ElementsAre(outside));

    // The fifth tile exceeds the limit of four and splits the tree. The tile outside fits none of
    // the cells and is lost.
    tree.Insert(lowerRight);
    // The list starts with a tile to show that the search empties it before adding what it finds.
    std::vector found{outside};
    tree.RetrieveObjectsInArea({0, 0, 9, 9}, found);
    EXPECT_THAT(found, ElementsAre(lowerRight, lowerLeft, upperLeft, centre));
    EXPECT_THAT(tree.RetrieveObjectsInArea({0, 0, 4, 4}), ElementsAre(lowerLeft));

    tree.Clear();
    // Clearing also undoes the split, so a tile outside the area is kept again.
    tree.Insert(outside);
    EXPECT_THAT(tree.RetrieveObjectsInArea({0, 0, 9, 9}), ElementsAre(outside));
}

TEST(QuadTree, KeepsAnyNumberOfObjectsAtOnePosition) {
    QuadTree<Tile> tree(2, {0, 0, 1000, 1000});
    // No split can separate tiles at the same position, so the tree must stop dividing although it
    // holds more than its limit of two.
    for (int i = 0; i < 20; ++i)
        tree.Insert({777, 333});
    tree.Remove({777, 333});
    EXPECT_EQ(tree.RetrieveObjectsInArea({777, 333, 1, 1}).size(), 19u);
}

} // namespace
} // namespace Nuvo
