/*
 * Checks what observable lists and hash sets announce, at once and in batches. Each case starts
 * from the items 1 and 2, applies a change, and compares the items, the journal and the
 * transaction count. The two collections differ in what a batch means: a list reports each
 * addition and removal that took place, while a set reports how its end state differs from its
 * start.
 */
#include "observation/observable_hash_set.h"
#include "observation/observable_list.h"
#include "tests/observation/journal.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using List = ObservableList<int>;
using Set = ObservableHashSet<int>;

// An empty `expectedJournal` also means that no transaction is counted.
template <class Collection>
struct Case {
    const char* name;
    std::function<void(Collection&)> change;
    std::vector<int> expectedItems;
    const char* expectedJournal;
};

/// For each case, creates a collection with the items 1 and 2, and changes it. Then checks its items and what its
/// observers have recorded.
template <class Collection>
void Check(std::initializer_list<Case<Collection>> cases, bool inTransaction) {
    for (const Case<Collection>& testCase : cases) {
        SCOPED_TRACE(testCase.name);
        Journal journal;
        Collection collection;
        collection.Add(1);
        collection.Add(2);
        collection.Observe(journal.Entry("all"));
        collection.ObserveDiff(journal.Entry<std::vector<int>, std::vector<int>>("diff"));

        if (inTransaction)
            collection.BeginTransaction();
        testCase.change(collection);
        // Also runs without a transaction, where it must neither announce nor count anything.
        collection.CommitTransaction();
        EXPECT_EQ(journal.Take(), testCase.expectedJournal);
        // The parentheses matter: with braces, this would be a vector of two iterators. The
        // comparison includes the order of the items, for sets too.
        EXPECT_EQ(std::vector(collection.begin(), collection.end()), testCase.expectedItems);
        // The two additions of the setup count as one each, although nobody observes them yet; an
        // announced change adds one more.
        EXPECT_EQ(collection.TransactionCount(), *testCase.expectedJournal ? 3u : 2u);
    }
}

void SortDescending(List& list) {
    // A positive result puts `a` after `b`: for 1 and 2 it is 1, so 2 comes first. The subtraction
    // suits small numbers only, as it could overflow for large ones of opposite sign.
    list.Sort([](int a, int b) { return b - a; });
}

// A list announces an operation even if nothing differs afterwards, such as adding no items or
// setting an equal value; removing an absent item is silent. A sort has no diff, only "all". A
// list can be added to itself, which must not read the items it is appending. A range that does
// not fit, such as two items from index 1 of 2, throws and leaves the list as it was.
TEST(ObservableList, AnnouncesEveryOperation) {
    Check<List>(
        {
            {"insert", [](List& l) { l.InsertRange(1, {7, 8}); }, {1, 7, 8, 2}, "diff [7,8] []; all"},
            {"add itself", [](List& l) { l.AddRange(l.Items()); }, {1, 2, 1, 2}, "diff [1,2] []; all"},
            {"add nothing", [](List& l) { l.AddRange({}); }, {1, 2}, "diff [] []; all"},
            {"set alike", [](List& l) { l.Set(1, 2); }, {1, 2}, "diff [2] [2]; all"},
            {"remove", [](List& l) { l.Remove(1), l.Remove(9); }, {2}, "diff [] [1]; all"},
            {"clear", [](List& l) { l.Clear(); }, {}, "diff [] [1,2]; all"},
            {"sort", SortDescending, {2, 1}, "all"},
            {"past the end", [](List& l) { EXPECT_THROW(l.RemoveRange(1, 2), ArgumentOutOfRangeError); }, {1, 2}, ""},
            {"before the start", [](List& l) { EXPECT_THROW(l.Insert(-1, 7), ArgumentOutOfRangeError); }, {1, 2}, ""},
        },
        /*inTransaction=*/false);
}

// The 7 is listed as both added and removed. A batch with only a sort announces nothing, although
// the items have moved. After the fake commit the transaction is over, so the last addition is
// announced at once.
TEST(ObservableList, ABatchIsALogOfOperations) {
    Check<List>(
        {
            {"came and went", [](List& l) { l.Add(7), l.Add(8), l.Remove(7); }, {1, 2, 8}, "diff [7,8] [7]; all"},
            {"only a sort", SortDescending, {2, 1}, ""},
            {"fake", [](List& l) { l.Clear(), l.CommitTransaction(/*fake=*/true), l.Add(7); }, {7}, "diff [7] []; all"},
        },
        /*inTransaction=*/true);
}

TEST(ObservableList, RefusesAChangeWhileItIsWalked) {
    List list;
    list.AddRange({1, 2, 3});
    const auto removeAll = [&] {
        // Removing 1 shifts 2 into its place, so a walk by index that went on would skip it. The
        // loop has to end with an error instead.
        for (const int item : list)
            list.Remove(item);
    };
    EXPECT_THROW(removeAll(), InvalidOperationError);
}

// Items that are already there are left out of the diff. The 3 that occurs twice in the symmetric
// case counts once; toggling it twice would lose it.
TEST(ObservableHashSet, AnnouncesEachOperationsNetDifference) {
    Check<Set>(
        {
            {"nothing", [](Set& s) { s.Add(1), s.Remove(9), s.UnionWith(s); }, {1, 2}, ""},
            {"union", [](Set& s) { s.UnionWith({2, 3, 4}); }, {1, 2, 3, 4}, "diff [3,4] []; all"},
            {"intersect", [](Set& s) { s.IntersectWith({2, 3}); }, {2}, "diff [] [1]; all"},
            {"symmetric", [](Set& s) { s.SymmetricExceptWith({2, 3, 3}); }, {1, 3}, "diff [3] [2]; all"},
            {"clear", [](Set& s) { s.Clear(), s.Clear(); }, {}, "diff [] [1,2]; all"},
        },
        /*inTransaction=*/false);
}

// Going from 1, 2 to 2, 3 by way of an empty set is heard as 3 added and 1 removed.
TEST(ObservableHashSet, ABatchAnnouncesOnlyWhatDiffersAtItsEnd) {
    Check<Set>(
        {
            {"came and went", [](Set& s) { s.Add(7), s.Remove(7); }, {1, 2}, ""},
            {"refilled", [](Set& s) { s.Clear(), s.UnionWith({2, 3}); }, {2, 3}, "diff [3] [1]; all"},
            {"fake", [](Set& s) { s.Clear(), s.CommitTransaction(/*fake=*/true), s.Add(1); }, {1}, "diff [1] []; all"},
        },
        /*inTransaction=*/true);
}

TEST(ObservableHashSet, ComparesWithSequencesThatRepeatItems) {
    Set set;
    set.UnionWith({1, 2});
    // Repeated items must not count as further members: 1, 2, 2 has three items but only two
    // members, so the set is no proper subset of it.
    EXPECT_TRUE(set.SetEquals({2, 1, 1}));
    EXPECT_FALSE(set.IsSubsetOf({1, 1}));
    EXPECT_FALSE(set.IsProperSubsetOf({1, 2, 2}));
    EXPECT_TRUE(set.IsProperSubsetOf({1, 2, 3}));
    EXPECT_TRUE(set.IsProperSupersetOf({1, 1}));
    EXPECT_FALSE(set.Overlaps({3}));
}

template <class Collection>
std::string HearAnObserversOwnChange() {
    Journal journal;
    Collection collection;
    collection.Add(1);
    collection.ObserveDiff([&](const std::vector<int>&, const std::vector<int>& removed) {
        // Adding 2 runs this observer again with nothing removed. Without the check, a list would
        // add items endlessly.
        if (!removed.empty())
            collection.Add(2);
    });
    collection.ObserveDiff(journal.Entry<std::vector<int>, std::vector<int>>("diff"));
    collection.Remove(1);
    // Shows that the nested addition of 2 does not turn up again in a later diff.
    collection.Add(3);
    return journal.Take();
}

TEST(ObservableEnumerables, AnObserversOwnChangeHasItsOwnDiff) {
    EXPECT_EQ(HearAnObserversOwnChange<List>(), "diff [2] []; diff [] [1]; diff [3] []");
    EXPECT_EQ(HearAnObserversOwnChange<Set>(), "diff [2] []; diff [] [1]; diff [3] []");
}

} // namespace
} // namespace Nuvo
