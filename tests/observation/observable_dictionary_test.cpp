/*
 * Checks what an observable dictionary tells its observers, both at once and at the end of a
 * transaction. Tables of cases pair a change with the journal text it must produce, and one
 * function runs them all on a fresh dictionary. For a change, the diff observers run first, with
 * the old values, then the observers of each key, with the old and the new value, and then the
 * general ones. A key that is absent counts as having the default value, here 0.
 */
#include "observation/observable_dictionary.h"
#include "tests/observation/journal.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using Amounts = ObservableDictionary<std::string, int>;

struct Case {
    const char* name;
    std::function<void(Amounts&)> change;
    const char* expectedJournal;
    // Counts announced changes, not calls: a whole batch is 1, a change without effect is 0, and
    // so is a direct notification outside a transaction.
    uint32_t expectedTransactionCount;
};

/// Changes a dictionary that contains {"a": 1}, and checks what its observers record. Two of them observe the keys "a"
/// and "b".
void Check(const Case& testCase, bool inTransaction) {
    SCOPED_TRACE(testCase.name);
    Journal journal;
    Amounts amounts;
    // Writes past the observable interface, so that the setup does not add to the transaction
    // count.
    amounts.BackingDictionary().Set("a", 1);
    amounts.Observe(journal.Entry("all"));
    amounts.ObserveKey("a", journal.Entry<int, int>("a"));
    amounts.ObserveKey("b", journal.Entry<int, int>("b"));
    amounts.ObserveDiff(journal.Entry<Amounts::Map>("diff"));

    if (inTransaction)
        amounts.BeginTransaction();
    testCase.change(amounts);
    if (inTransaction) {
        // Nothing may be heard before the commit.
        EXPECT_EQ(journal.Take(), "");
        amounts.CommitTransaction();
    }
    EXPECT_EQ(journal.Take(), testCase.expectedJournal);
    EXPECT_EQ(amounts.TransactionCount(), testCase.expectedTransactionCount);
}

TEST(ObservableDictionary, AnnouncesAChangeAtOnce) {
    // Putting 0 under the absent "b" is silent, because it equals the default, but the key is
    // stored: its removal is announced as 0 to 0. Removing by `begin()->key` passes a key that
    // belongs to the entry being removed. A replacement reports each key of the new contents as
    // coming from 0, even if its value was the same before, and keys that disappear with their old
    // value.
    const Case cases[] = {
        {"new key", [](Amounts& d) { d.Put("b", 2); }, R"(diff {"b":0}; b 0 2; all)", 1},
        {"equal value", [](Amounts& d) { d.Put("a", 1); }, "", 0},
        {"forced", [](Amounts& d) { d.Put("a", 1, /*forceDiff=*/true); }, R"(diff {"a":1}; a 1 1; all)", 1},
        {"default comes silently", [](Amounts& d) { d.Put("b", 0), d.Remove("b"); }, R"(diff {"b":0}; b 0 0; all)", 1},
        {"remove by its own key", [](Amounts& d) { d.Remove(d.begin()->key); }, R"(diff {"a":1}; a 1 0; all)", 1},
        {"nothing to remove", [](Amounts& d) { d.Remove("b"), d.Remove("a", 2); }, "", 0},
        {"clear twice", [](Amounts& d) { d.Clear(), d.Clear(); }, R"(diff {"a":1}; a 1 0; all)", 1},
        {"replace", [](Amounts& d) { d.ReplaceBackingDictionary({{"b", 2}}); },
         R"(diff {"a":1,"b":0}; a 1 0; b 0 2; all)", 1},
        {"replace alike", [](Amounts& d) { d.ReplaceBackingDictionary({{"a", 1}}); }, R"(diff {"a":0}; a 0 1; all)", 1},
        {"full", [](Amounts& d) { d.NotifyObserversFull(); }, R"(diff {"a":0}; a 0 1; all)", 0},
        {"one key", [](Amounts& d) { d.NotifyKeyObservers("a", 7, 8, /*force=*/true); }, "a 7 8", 0},
        {"unobserved", [](Amounts& d) { d.ClearKeyObservation("a"), d.Put("a", 2); }, R"(diff {"a":1}; all)", 1},
    };
    for (const Case& testCase : cases)
        Check(testCase, /*inTransaction=*/false);
}

TEST(ObservableDictionary, AnnouncesABatchWithTheValuesFromBeforeIt) {
    // Old values come from before the batch and new ones from its end, so 1, 2, 3 is heard as 1 to
    // 3. A touched key is announced even if it ends where it began. Keys appear in the order they
    // were first touched: "b" is put before the clear reaches "a". A fake commit drops what is
    // pending without counting, and ends the transaction, so that case begins another.
    const Case cases[] = {
        {"twice", [](Amounts& d) { d.Put("a", 2), d.Put("a", 3); }, R"(diff {"a":1}; a 1 3; all)", 1},
        {"and back", [](Amounts& d) { d.Put("a", 2), d.Put("a", 1); }, R"(diff {"a":1}; a 1 1; all)", 1},
        {"came and went", [](Amounts& d) { d.Put("b", 2), d.Remove("b"); }, R"(diff {"b":0}; b 0 0; all)", 1},
        {"clear", [](Amounts& d) { d.Put("b", 2), d.Clear(), d.Put("b", 3); },
         R"(diff {"b":0,"a":1}; b 0 3; a 1 0; all)", 1},
        {"direct calls", [](Amounts& d) { d.NotifyObservers(), d.NotifyKeyObservers("a", 7, 8); }, "", 0},
        {"forced key", [](Amounts& d) { d.NotifyKeyObservers("a", 7, 8, /*force=*/true); },
         R"(diff {"a":8}; a 8 1; all)", 1},
        {"replace", [](Amounts& d) { d.ReplaceBackingDictionary({}); }, R"(diff {"a":1}; a 1 0; all)", 1},
        {"fake",
         [](Amounts& d) { d.Put("a", 2), d.CommitTransaction(/*fake=*/true), d.BeginTransaction(), d.Put("b", 2); },
         R"(diff {"b":0}; b 0 2; all)", 1},
    };
    for (const Case& testCase : cases)
        Check(testCase, /*inTransaction=*/true);
}

TEST(ObservableDictionary, AnObserversOwnChangeHasItsOwnDiff) {
    Journal journal;
    Amounts amounts;
    // Putting "b" runs this observer again, but the second put finds an equal value and is silent,
    // which ends the recursion. The inner change is complete before the journal hears the outer
    // one.
    amounts.ObserveDiff([&](const Amounts::Map&) { amounts.Put("b", 2); });
    amounts.ObserveDiff(journal.Entry<Amounts::Map>("diff"));
    amounts.Put("a", 1);
    EXPECT_EQ(journal.Take(), R"(diff {"b":0}; diff {"a":0})");
}

TEST(ObservableDictionary, AnObserverMayDestroyIt) {
    Journal journal;
    auto amounts = std::make_unique<Amounts>();
    // Destroys the dictionary in the middle of its own announcement. The observers that have not
    // run yet, such as "all", must then be skipped without touching the dictionary again.
    amounts->ObserveKey("a", [&](int, int) { amounts.reset(); });
    amounts->Observe(journal.Entry("all"));
    amounts->ReplaceBackingDictionary({{"a", 1}, {"b", 2}});
    EXPECT_EQ(journal.Take(), "");
}

TEST(ObservableDictionary, SharesDynamicDataAndComparesItsContainersByIdentity) {
    const DictionaryRef data{{"cells", ListRef{1}}};
    ObservableDictionary<std::string, Value> model;
    // The model works on `data` itself and not on a copy, so the title put below can be read from
    // `data`.
    model.ReplaceBackingDictionary(data);
    Journal journal;
    model.Observe(journal.Entry("all"));

    model.Put("cells", data.Get("cells"));
    EXPECT_EQ(journal.Take(), "");
    // This list has equal contents but is another object, so it counts as a change, unlike the
    // same list above.
    model.Put("cells", ListRef{1});
    EXPECT_EQ(journal.Take(), "all");
    model.Put("title", "Shop");
    EXPECT_EQ(data.Get("title"), "Shop");
}

} // namespace
} // namespace Nuvo
