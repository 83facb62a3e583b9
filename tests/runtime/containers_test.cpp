/*
 * Tests the containers and sorting where they break most easily: growth, removal, misuse and
 * comparisons that contradict themselves. The dictionary test repeats random operations on a plain
 * vector, which is the reference for both membership and order. Fixed seeds make each run take the
 * same steps.
 */
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"
#include "runtime/random.h"
#include "runtime/sort.h"

#include <gmock/gmock.h>

namespace Engine {
namespace {

using testing::ElementsAre, testing::HasSubstr, testing::ThrowsMessage;

NAMED_ENUM(Fruit, APPLE = 1, PEAR);

TEST(Dictionary, AgreesWithAPlainListThroughGrowthAndChurn) {
    Random random(7);
    Dictionary<int, int> dictionary;
    std::vector<int> expected;
    for (int step = 0; step < 20000; ++step) {
        // Multiples of 1024 share their low ten bits, so they would crowd together in a table that
        // picks slots by unmixed low bits.
        const int key = random.Range(0, 200) * 1024;
        // Phases of 2000 steps alternate: steps 0 to 1999 mostly set keys and 2000 to 3999 mostly
        // remove them, so the dictionary fills and drains repeatedly.
        const bool isGrowing = step / 2000 % 2 == 0;
        const bool wasPresent = std::ranges::count(expected, key) > 0;
        if (random.NextDouble() < (isGrowing ? 0.8 : 0.02)) {
            dictionary.Set(key, step);
            // Overwriting keeps a key's place in the order, whereas a key set again after its
            // removal goes to the end.
            if (!wasPresent)
                expected.push_back(key);
            ASSERT_EQ(dictionary.At(key), step);
        } else {
            ASSERT_EQ(dictionary.Remove(key), wasPresent);
            std::erase(expected, key);
        }
        if (step % 20 == 0)
            ASSERT_EQ(dictionary.Keys(), expected);
    }
}

TEST(Dictionary, MisuseThrows) {
    Dictionary<std::string, int> dictionary{{"a", 1}, {"b", 2}};
    EXPECT_THROW(dictionary.At("c"), KeyNotFoundError);
    EXPECT_THROW(dictionary.Add("a", 3), ArgumentError);
    for (const auto& [key, value] : dictionary)
        dictionary.Set(key, value * 2);
    EXPECT_THAT(dictionary.Values(), ElementsAre(2, 4));
    const auto removeWhileWalking = [&] {
        for (const auto& entry : dictionary)
            dictionary.Remove(std::string(entry.key));
    };
    EXPECT_THROW(removeWhileWalking(), InvalidOperationError);

    const Dictionary<Fruit, int> fruits;
    EXPECT_THAT([&] { fruits.At(Fruit::PEAR); }, ThrowsMessage<KeyNotFoundError>(HasSubstr("'PEAR'")));
}

TEST(HashSet, ReferencesUseTheirTargetsEquality) {
    struct Card : Object {
        explicit Card(int id) : id(id) {}
        bool Equals(const Object& other) const override { return id == other.GetHashCode(); }
        int32_t GetHashCode() const override { return id; }
        int id;
    };
    const HashSet<Ref<Card>> cards{New<Card>(1), New<Card>(1), nullptr, New<Card>(2)};
    // The two cards with id 1 count once, and null counts as an element.
    EXPECT_EQ(cards.Count(), 3);
    EXPECT_TRUE(cards.Contains(New<Card>(2)));
}

TEST(Sort, IsStableAndSurvivesAnInconsistentComparison) {
    std::vector<int> numbers{31, 12, 35, 11, 20, 33};
    SortBy(numbers, [](int number) { return number / 10; });
    EXPECT_THAT(numbers, ElementsAre(12, 11, 20, 31, 35, 33));

    Random random(1);
    std::vector<int> many(500);
    std::ranges::generate(many, [next = 0]() mutable { return next++; });
    const std::vector<int> original = many;
    // Random answers may leave the numbers in any order, but the next sort restores 0 to 499 only
    // if none was lost or doubled.
    Sort(many, [&](int, int) { return random.Range(-1, 2); });
    Sort(many);
    EXPECT_EQ(many, original);
}

} // namespace
} // namespace Engine
