/*
 * Checks that a Looper steps round its elements in the chosen order, and what it does without a
 * current element.
 */
#include "ui/utility/looper.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

// Listed out of order on purpose: by key they run Cal, Bea, Ash, and by name the other way round.
const Dictionary<int, std::string> heroes{{9, "Ash"}, {3, "Cal"}, {7, "Bea"}};

TEST(LooperTest, GoesRoundInTheOrderOfItsKeysItsComparisonOrAsTold) {
    Looper<std::string> byKey(heroes, 9);
    EXPECT_EQ(byKey.GetDisplayPagination(), "3/3");
    EXPECT_EQ(byKey.MoveNext(), 0);
    EXPECT_EQ(byKey.GetCurrent(), "Cal");
    EXPECT_EQ(byKey.MovePrevious(), 2);

    // Without a start key the first element is current. Of the two keys kept, 7 comes first, since
    // Bea precedes Cal.
    const Looper<std::string> byName(heroes, {}, std::vector{3, 7}, Compare<std::string>);
    EXPECT_EQ(byName.GetCurrentKey(), 7);
    EXPECT_EQ(byName.GetCount(), 2);
    EXPECT_EQ(Looper<std::string>::InOrder(heroes, 9, {7, 9, 3}).GetIndex(), 1);
    EXPECT_EQ(Looper<std::string>(heroes.Values(), 2).GetCurrent(), "Bea");
}

TEST(LooperTest, AnUnknownStartOrNoElementsGiveNoCurrentOne) {
    Looper<std::string> lost(heroes, 4);
    EXPECT_EQ(lost.GetDisplayPagination(), "0/3");
    EXPECT_THROW(lost.GetCurrent(), ArgumentOutOfRangeError);
    EXPECT_EQ(lost.MoveNext(), 0);

    Looper<int> empty(std::vector<int>(), 0);
    EXPECT_THROW(empty.GetCurrent(), ArgumentOutOfRangeError);
    // With no elements there is nothing to wrap round, so the index simply counts.
    EXPECT_EQ(empty.MoveNext(), 1);
    EXPECT_EQ(empty.MovePrevious(), 0);
}

} // namespace
} // namespace Nuvo
