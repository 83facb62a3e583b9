/*
 * Runs the collection helpers on observable collections and checks that each step of a helper is
 * announced to the observers. The journal shows the single operations a helper consists of, and
 * their order; the contents are checked afterwards.
 */
#include "foundation/collections/collection_extension.h"
#include "foundation/collections/dictionary_extension.h"
#include "foundation/collections/list_extension.h"
#include "observation/observable_dictionary.h"
#include "observation/observable_list.h"
#include "tests/observation/journal.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using testing::ElementsAre;

TEST(Extensions, AnObservableListAnnouncesEachOfTheirChanges) {
    ObservableList<int> list;
    list.AddRange({1, 2, 3});
    Journal journal;
    list.ObserveDiff(journal.Entry<std::vector<int>, std::vector<int>>("diff"));

    // Moves 1 to the end as a removal and an addition, which gives 2, 3, 1. After the pop, `Swap`
    // sets the two places one after the other, hence its two diffs.
    EXPECT_EQ(ListExtension::MoveOrAdd(list, 1), 0);
    EXPECT_EQ(ListExtension::PopFirst(list), 2);
    ListExtension::Swap(list, 0, 1);
    EXPECT_EQ(journal.Take(), "diff [] [1]; diff [1] []; diff [] [2]; diff [1] [3]; diff [3] [1]");

    // Takes the filler before the count: 1, 3 grows to three items with a 7.
    ListExtension::SetCount(list, 7, 3);
    EXPECT_THAT(list.Items(), ElementsAre(1, 3, 7));
    // The order is unknown from here on, so the checks below do not depend on it.
    ListExtension::FisherYatesTripleShuffle(list);
    EXPECT_TRUE(ListExtension::RemoveLast(list, 3));
    EXPECT_TRUE(ListExtension::ScrambledEquals(list, std::vector{7, 1}));
    EXPECT_EQ(CollectionExtension::Collapse(list, std::plus(), 0), 8);
}

TEST(Extensions, AnObservableDictionaryAnnouncesEachOfTheirChanges) {
    using Numbers = Dictionary<std::string, std::optional<int>>;
    ObservableDictionary<std::string, std::optional<int>> numbers;
    numbers.Put("a", 1);
    Journal journal;
    numbers.ObserveDiff(journal.Entry<Numbers>("was"));

    // With `true`, a null in the source removes the key, so "a" is gone afterwards. The second
    // merge keeps the greater value: 2 stays, and nothing is announced. `ReplaceKey` puts "c"
    // before it removes "b".
    DictionaryExtension::Merge(numbers, Numbers{{"a", std::nullopt}, {"b", 2}}, true);
    DictionaryExtension::Merge(numbers, Numbers{{"b", 1}}, Compare<std::optional<int>>);
    DictionaryExtension::ReplaceKey(numbers, "b", "c");
    EXPECT_EQ(journal.Take(), R"(was {"a":1}; was {"b":null}; was {"c":null}; was {"b":2})");
    EXPECT_EQ(DictionaryExtension::GetValueOrNull(numbers, "c"), 2);
    EXPECT_EQ(DictionaryExtension::AnyKey(numbers), "c");

    DictionaryExtension::Update(numbers, std::vector{5}, [](int number) { return std::to_string(number); });
    // An empty optional compares less than 3, so a leftover null under "a" would be removed here
    // as well and make the size 2.
    EXPECT_EQ(DictionaryExtension::Remove(numbers, [](const auto& entry) { return entry.value < 3; }).size(), 1u);
    EXPECT_EQ(journal.Take(), R"(was {"5":null}; was {"c":2})");
    EXPECT_EQ(DictionaryExtension::ToDebugString(numbers), "(5, 5), ");
}

} // namespace
} // namespace Nuvo
