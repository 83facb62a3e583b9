/*
 * Calls the static helpers for dictionaries, lists, arrays and sets with the inputs on which they
 * could disagree: missing keys, stored nulls, absent containers, duplicates, and counts or indices
 * beyond the end. Many helpers change the container they are given, so the steps within a test
 * build on one another. Chance and time are replaced by fixed sources where a result depends on
 * them.
 */
#include "foundation/collections/array_extension.h"
#include "foundation/collections/collection_extension.h"
#include "foundation/collections/dictionary_extension.h"
#include "foundation/collections/hash_set_extension.h"
#include "foundation/collections/list_extension.h"
#include "runtime/clock.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using testing::ElementsAre;
using Counts = Dictionary<std::string, int>;
using Numbers = std::vector<int>;

// Equality and hash go by the version alone, so two different objects can be equal. The tests use
// this to tell identity from equality. The cast requires that the other object is an Item too.
struct Item : Object {
    explicit Item(int version = 0) : version(version) {}
    bool Equals(const Object& other) const override { return version == static_cast<const Item&>(other).version; }
    int32_t GetHashCode() const override { return version; }

    int version;
};

TEST(DictionaryExtension, LookupsTolerateAMissingKeyOrDictionary) {
    const Ref<Item> item = New<Item>();
    const Dictionary<int, Ref<Item>> items{{1, item}, {2, nullptr}};
    const auto fresh = [] { return New<Item>(7); };
    // A null pointer of the dictionary's type stands for a dictionary that doesn't exist.
    const decltype(items)* none = nullptr;

    EXPECT_EQ(DictionaryExtension::GetValueOrNull(&items, 1), item);
    EXPECT_FALSE(DictionaryExtension::GetValueOrNull(items, 3));
    EXPECT_FALSE(DictionaryExtension::GetValueOrNull(none, 1));
    EXPECT_EQ(DictionaryExtension::GetValueOrNull(Counts{{"a", 1}}, "b"), nullptr);
    // Key 2 is present with a null, and that counts as its value. The factory runs for a key or a
    // dictionary that is missing.
    EXPECT_FALSE(DictionaryExtension::GetValueOrDefault(items, 2, fresh));
    EXPECT_EQ(DictionaryExtension::GetValueOrDefault(none, 2, fresh)->version, 7);
    EXPECT_EQ(DictionaryExtension::AnyKey(items), 1);
    EXPECT_EQ(DictionaryExtension::GetOne(Counts()), 0);
    EXPECT_EQ(DictionaryExtension::ToDebugString(none), "null");
    EXPECT_EQ(DictionaryExtension::ToDebugString(Counts{{"a", 1}}), "(a, 1), ");
}

TEST(DictionaryExtension, MergeStoresNullsOrDeletesByThem) {
    const DictionaryRef data{{"a", 1}, {"b", 2}};
    // The dictionary is changed through a constant reference object. By default a null in the
    // input is stored like another value.
    DictionaryExtension::Merge(data, DictionaryRef{{"a", nullptr}, {"c", 3}});
    EXPECT_EQ(data, (DictionaryRef{{"a", nullptr}, {"b", 2}, {"c", 3}}));
    // With the flag, a null deletes its key: "b" goes, and "d" isn't created. Zero isn't null, so
    // "c" becomes 0, and "a" keeps its null because the input doesn't name it.
    DictionaryExtension::Merge(data, DictionaryRef{{"b", nullptr}, {"c", 0}, {"d", nullptr}}, true);
    EXPECT_EQ(data, (DictionaryRef{{"a", nullptr}, {"c", 0}}));
}

TEST(DictionaryExtension, ComparingMergeKeepsNewerItemsAndReportsTheRest) {
    using Items = Dictionary<int, Ref<Item>>;
    Items items{{1, New<Item>(5)}, {2, New<Item>(5)}, {3, New<Item>(5)}};
    // Key 1 is older than the stored item, key 2 equally new, key 3 a deletion, key 4 an addition,
    // and key 5 a deletion of what isn't there.
    const Items input{{1, New<Item>(4)}, {2, New<Item>(5)}, {3, nullptr}, {4, New<Item>(1)}, {5, nullptr}};
    std::string changes;
    DictionaryExtension::Merge(
        items, input, [](const Ref<Item>& a, const Ref<Item>& b) { return a->version - b->version; },
        [&](const Ref<Item>& a, const Ref<Item>& b) {
            // Writes the old version and the new one, with 0 for no item.
            changes += Format("{0}>{1} ", a ? a->version : 0, b ? b->version : 0);
        });

    // Key 1 is missing here because the stored item was newer and stayed. A tie is reported, and
    // so is the null for the absent key 5.
    EXPECT_EQ(changes, "5>5 5>0 0>1 0>0 ");
    EXPECT_THAT(items.Keys(), ElementsAre(1, 2, 4));
    EXPECT_EQ(items.At(1)->version, 5);
    EXPECT_EQ(items.At(2), input.At(2));
}

TEST(DictionaryExtension, OnlyTheSingleKeyCombineSkipsAnAbsentKey) {
    Counts counts{{"a", 1}};
    // Between dictionaries an absent key counts as 0, so "b" becomes 0 - 3 = -3.
    DictionaryExtension::Combine(counts, Counts{{"a", 2}, {"b", 3}}, std::minus());
    EXPECT_EQ(counts, (Counts{{"a", -1}, {"b", -3}}));
    // For a single key that is absent, the operand itself is stored: 4, not 0 - 4. The next call
    // then finds it and gives 4 - 1 = 3.
    EXPECT_EQ(DictionaryExtension::Combine(counts, "c", 4, std::minus()), 4);
    EXPECT_EQ(DictionaryExtension::Combine(counts, "c", 1, std::minus()), 3);
    // Starts from 10 and adds the values: 10 - 1 - 3 + 3 = 9.
    EXPECT_EQ(
        DictionaryExtension::Collapse(counts, [](int sum, const auto& entry) { return sum + entry.value; }, 10), 9);
    // A key that one side lacks counts as 0 there: "a" is 1 - 0, "b" is 5 - 2, and "c" is 0 - 2.
    EXPECT_EQ(DictionaryExtension::FullJoin(Counts{{"a", 1}, {"b", 5}}, Counts{{"b", 2}, {"c", 2}}, std::minus()),
              (Counts{{"a", 1}, {"b", 3}, {"c", -2}}));
}

TEST(DictionaryExtension, RemovesMovesAndUpdatesEntries) {
    Counts counts{{"a", 1}, {"b", 2}, {"c", 3}, {"d", 4}};
    const auto removed = DictionaryExtension::Remove(counts, [](const auto& entry) { return entry.value % 2 == 0; });
    ASSERT_EQ(removed.size(), 2u);
    EXPECT_EQ(removed[1].key, "d");

    // Replacing a key with itself must not lose the entry, and a missing key must leave the target
    // alone. The third call moves the 1 of "a" over the 3 of "c".
    DictionaryExtension::ReplaceKey(counts, "a", "a");
    DictionaryExtension::ReplaceKey(counts, "missing", "a");
    DictionaryExtension::ReplaceKey(counts, "a", "c");
    // Both numbers get the key "e", so the later one, 8, remains.
    DictionaryExtension::Update(counts, Numbers{7, 8}, [](int) { return "e"; });
    EXPECT_EQ(counts, (Counts{{"c", 1}, {"e", 8}}));
    EXPECT_EQ(DictionaryExtension::ToList(counts).back().value, 8);
}

TEST(DictionaryExtension, SetDefaultCreatesOnce) {
    Dictionary<int, Ref<Item>> items;
    DictionaryExtension::SetDefault(items, 1)->version = 3;
    // Version 3 shows that the second call returned the stored item and didn't create another.
    EXPECT_EQ(DictionaryExtension::SetDefault(items, 1)->version, 3);

    const DictionaryRef data{{"title", "x"}, {"item", nullptr}};
    DictionaryExtension::SetDefault<ListRef>(data, "cells").Add(1);
    EXPECT_EQ(DictionaryExtension::SetDefault<ListRef>(data, "cells").Count(), 1);
    // A stored null counts as present and is returned. A value of another type is an error, and
    // isn't replaced.
    EXPECT_FALSE(DictionaryExtension::SetDefault<Ref<Item>>(data, "item"));
    EXPECT_THROW(DictionaryExtension::SetDefault<ListRef>(data, "title"), InvalidCastError);
}

TEST(ListExtension, TheEndsOfAnEmptyListAreDefaults) {
    Numbers list{1, 2, 3};
    EXPECT_EQ(ListExtension::Last(list), 3);
    EXPECT_EQ(ListExtension::PopFirst(list), 1);
    EXPECT_EQ(ListExtension::Pop(list), 3);
    EXPECT_EQ(ListExtension::Pop(list), 2);
    // The list is empty by now. Taking from it or looking at it gives 0, whereas choosing a random
    // element throws.
    EXPECT_EQ(ListExtension::Pop(list) + ListExtension::PopFirst(list) + ListExtension::Peek(list), 0);
    EXPECT_THROW(ListExtension::GetRandomElement(list), ArgumentOutOfRangeError);
}

TEST(ListExtension, RemoveLastGoesByIdentityAndMoveOrAddByEquality) {
    const Ref<Item> x = New<Item>(1), y = New<Item>(2);
    std::vector list{x, y, x};
    // An equal item isn't enough for RemoveLast, which looks for this very object. Below, it takes
    // the last of the two occurrences of x.
    EXPECT_FALSE(ListExtension::RemoveLast(list, New<Item>(1)));
    EXPECT_TRUE(ListExtension::RemoveLast(list, x));
    // MoveOrAdd finds y by equality, moves it to the end and returns the index where it was. Here
    // that was the end already, so the order stays.
    EXPECT_EQ(ListExtension::MoveOrAdd(list, New<Item>(2)), 1);
    EXPECT_THAT(list, ElementsAre(x, y));
    // The argument is an element of the list itself, so the right item must still reach the end
    // when the others shift.
    EXPECT_EQ(ListExtension::MoveOrAdd(list, list[0]), 0);
    EXPECT_THAT(list, ElementsAre(y, x));
    // Nothing equals this item, so it is appended, and -1 tells that it is new.
    EXPECT_EQ(ListExtension::MoveOrAdd(list, New<Item>(3)), -1);
    EXPECT_EQ(list.size(), 3u);
}

TEST(ListExtension, SetCountKeepsTheRowsThatExist) {
    const ListRef rows{"kept"};
    // The factory runs once for a new row, so the two added rows are separate dictionaries and not
    // one that is shared.
    ListExtension::SetCount(rows, [] { return DictionaryRef(); }, 3);
    EXPECT_FALSE(rows[1].AsDictionary().IsSameAs(rows[2].AsDictionary()));
    // Cuts the list down to one row, for which the filler isn't needed. The next call adds two
    // rows of 7.
    ListExtension::SetCount(rows, 0, 1);
    ListExtension::SetCount(rows, 7, 3);
    EXPECT_THROW(ListExtension::SetCount(rows, 0, -1), ArgumentOutOfRangeError);
    EXPECT_EQ(rows, (ListRef{"kept", 7, 7}));
}

TEST(ListExtension, CopyToNeverGrowsTheDestination) {
    Numbers destination{0, 0, 0};
    // Copies two numbers from index 1 on to index 0. The third place keeps its 0.
    ListExtension::CopyTo(Numbers{1, 2, 3}, 1, destination, 0, 2);
    EXPECT_THAT(destination, ElementsAre(2, 3, 0));
    // Two numbers from index 2 on would need four places, and there are three.
    EXPECT_THROW(ListExtension::CopyTo(Numbers{1, 2}, 0, destination, 2, 2), ArgumentOutOfRangeError);
}

TEST(ListExtension, ShufflesStayWithinTheirRuns) {
    // The random source is fixed at its lowest value, so the shuffles have a known outcome.
    const ScopedRandom lowest([] { return 0.0; });
    Numbers list{10, 11, 20, 30, 31, 32, 33};
    // Neighbours for which the comparison gives 0 form a run, here those with the same tens. The
    // run of four changes as if its later places were swapped with its first in turn: 31 30 32 33,
    // then 32 30 31 33, then 33 30 31 32.
    ListExtension::ShuffleMatchingRanges(list, [](int a, int b) { return a / 10 - b / 10; });
    EXPECT_THAT(list, ElementsAre(11, 10, 20, 33, 30, 31, 32));

    std::array array{1, 2, 3};
    ArrayExtension::FisherYatesShuffle(array);
    // Here the swaps with the first place start from the end: 3 2 1, then 2 3 1.
    EXPECT_THAT(array, ElementsAre(2, 3, 1));
}

TEST(ListExtension, ScrambledEqualsCountsRepeats) {
    const std::optional<Numbers> none;
    EXPECT_TRUE(ListExtension::ScrambledEquals(Numbers{1, 2, 2}, Numbers{2, 1, 2}));
    // Both lists hold a 1 and a 2 and have the same length, but differ in how often each occurs.
    EXPECT_FALSE(ListExtension::ScrambledEquals(Numbers{1, 2, 2}, Numbers{1, 1, 2}));
    EXPECT_FALSE(ListExtension::ScrambledEquals(Numbers{1, 1}, Numbers{1}));
    EXPECT_TRUE(ListExtension::ScrambledEquals(none, none));
    // A list that doesn't exist equals another such list, but not an empty one.
    EXPECT_FALSE(ListExtension::ScrambledEquals(none, Numbers()));
}

TEST(ArrayExtension, RandomRotateFollowsTheClock) {
    // The rotation depends on the time. It is 0 places at this midnight and grows by one with each
    // millisecond.
    ManualClock clock(DateTime(2026, 1, 1));
    for (int places = 0; places < 5; ++places) {
        Numbers array{0, 1, 2, 3, 4};
        ArrayExtension::RandomRotate(array);
        EXPECT_EQ(array[0], places);
        clock.Advance(TimeSpan::FromMilliseconds(1));
    }
}

TEST(HashSetExtension, UnitesAndRemovesInOrder) {
    HashSet<int> set = HashSetExtension::Union(HashSet<int>{3, 2}, {2, 1});
    // The fold writes the elements as digits after the 9: 93, 932, 9321. So the union keeps the
    // order of first appearance and has the 2 once.
    EXPECT_EQ(CollectionExtension::Collapse(set, [](int digits, int digit) { return digits * 10 + digit; }, 9), 9321);
    // Returns the removed elements in order and leaves the 2 behind.
    EXPECT_THAT(HashSetExtension::Remove(set, [](int n) { return n != 2; }), ElementsAre(3, 1));
    EXPECT_EQ(HashSetExtension::Any(set), 2);
    EXPECT_THROW(HashSetExtension::Any(HashSet<int>()), ArgumentOutOfRangeError);
}

} // namespace
} // namespace Nuvo
