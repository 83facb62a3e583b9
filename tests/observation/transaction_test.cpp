/*
 * Checks how observable values announce changes, singly or gathered in transactions, and how a
 * controller starts and stops observers. The fixture puts two values into a store and the store
 * into a frame, so opening or committing the frame passes through the store to the values.
 * Observers write to a shared journal, and `Take` returns what has been heard since the previous
 * `Take`, so the order of steps within a test matters.
 */
#include "observation/observable_multi_map.h"
#include "observation/observable_object.h"
#include "observation/observer_controller.h"
#include "tests/observation/journal.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

void Fail() {
    throw InvalidOperationError("broken");
}

TEST(SimpleObservable, OnlyTheSafeNotificationOutlivesAFailingObserver) {
    Journal journal;
    SimpleObservable<int, std::string> observable;
    observable.Observe([](int, const std::string&) { Fail(); });
    observable.Observe(nullptr);
    observable.Observe(journal.Entry<int, std::string>("heard"));

    EXPECT_THROW(observable.NotifyObservers(1, "a"), InvalidOperationError);
    EXPECT_EQ(journal.Take(), "");

    LogCapture log;
    // The safe call logs the exception and the null callback and still reaches the journal. The
    // braces in `{b}` must arrive in the log unchanged, although they look like a placeholder.
    observable.NotifyObserversSafe(2, "{b}");
    EXPECT_EQ(journal.Take(), R"(heard 2 "{b}")");
    EXPECT_THAT(log.TakeErrors(),
                ElementsAre(HasSubstr("Error calling observer callback (first:2, second:{b}) broken\n"),
                            "InvalidOperationError: broken", HasSubstr("Attempted to call null observer callback")));
}

struct Transactions : testing::Test {
    Transactions() {
        gold.Observe(journal.Entry("gold"));
        gems.Observe(journal.Entry("gems"));
    }

    // The order of these fields matters. Observers use the journal and aggregates refer to their
    // members, so each is declared after what it needs and destroyed before it.
    Journal journal;
    ObservableObject<int> gold;
    ObservableObject<int> gems;
    AggregatedTransactional store{gold, gems};
    AggregatedTransactional frame{store};
};

TEST_F(Transactions, AValueAnnouncesEachRealChangeOrEachBatchOnce) {
    gold.SetVal(0);
    gold.SetVal(1);
    EXPECT_EQ(journal.Take(), "gold");

    EXPECT_TRUE(gold.BeginTransaction());
    // Transactions on one value do not nest. The second call adds no level, so the first commit
    // below ends the batch and the second does nothing.
    EXPECT_FALSE(gold.BeginTransaction());
    gold.SetVal(2);
    EXPECT_EQ(gold.Val(), 2);
    // The value goes from 1 to 2 and back to 1. The batch is announced all the same, because the
    // first and last values are not compared.
    gold.SetVal(1);
    EXPECT_EQ(journal.Take(), "");
    gold.CommitTransaction();
    gold.CommitTransaction();
    EXPECT_EQ(journal.Take(), "gold");

    gold.BeginTransaction();
    gold.SetVal(3);
    // An explicit notification inside the batch is heard at once and uses up the waiting one, so
    // the commit is silent.
    gold.NotifyObservers();
    EXPECT_EQ(journal.Take(), "gold");
    gold.CommitTransaction();
    EXPECT_EQ(journal.Take(), "");
    EXPECT_EQ(gold.TransactionCount(), 2u);
}

TEST_F(Transactions, ARecordThatEqualsTheHeldOneIsNotStored) {
    struct Group : Object {
        bool Equals(const Object&) const override { return true; }
    };
    const Ref<Group> first = New<Group>();
    ObservableObject<Ref<Group>> group(first);
    group.Observe(journal.Entry("group"));
    group.SetVal(New<Group>());
    EXPECT_EQ(group.Val(), first);
    group.SetVal(nullptr);
    EXPECT_EQ(journal.Take(), "group");
}

TEST_F(Transactions, TheOutermostOpenerCommitsInTheOrderOfJoining) {
    gems.Observe([&] { EXPECT_EQ(store.TransactionCount(), 0u); });
    EXPECT_TRUE(frame.BeginTransaction());
    {
        const TransactionScope transaction(store);
        gems.SetVal(1);
        gold.SetVal(1);
    }
    EXPECT_EQ(journal.Take(), "");
    frame.CommitTransaction();
    EXPECT_EQ(journal.Take(), "gold; gems");
    EXPECT_EQ(store.TransactionCount(), 1u);

    // Unlike a value, an aggregate counts a commit even when no transaction is open.
    store.CommitTransaction();
    EXPECT_EQ(store.TransactionCount(), 2u);
}

TEST_F(Transactions, AFakeCommitKeepsTheChangesAndNeverAnnouncesThem) {
    frame.BeginTransaction();
    gold.SetVal(1);
    frame.CommitTransaction(/*fake=*/true);
    frame.BeginTransaction();
    frame.CommitTransaction();
    EXPECT_EQ(gold.Val(), 1);
    EXPECT_EQ(journal.Take(), "");
}

TEST_F(Transactions, AMemberThatWasOpenAlreadyStaysWithItsOpener) {
    gold.BeginTransaction();
    store.BeginTransaction();
    // The results tell who will commit: true for `gems`, which the store opened itself, and false
    // for `gold`, which was open before the store began.
    EXPECT_TRUE(store.Add(gems));
    EXPECT_FALSE(store.Add(gold));
    gold.SetVal(1);
    gems.SetVal(1);
    store.CommitTransaction();
    EXPECT_EQ(journal.Take(), "gems");
    gold.CommitTransaction();
    EXPECT_EQ(journal.Take(), "gold");
}

TEST_F(Transactions, TheNextCommitFinishesOneThatAnObserverBroke) {
    gold.Observe(&Fail);
    frame.BeginTransaction();
    gold.SetVal(1);
    gems.SetVal(1);
    EXPECT_THROW(frame.CommitTransaction(), InvalidOperationError);
    EXPECT_EQ(journal.Take(), "gold");
    // The failed commit leaves the frame open, and the next one goes on with `gems` without
    // calling `gold` again.
    EXPECT_FALSE(frame.BeginTransaction());

    frame.CommitTransaction();
    EXPECT_EQ(journal.Take(), "gems");
    EXPECT_EQ(store.TransactionCount(), 1u);

    gold.RemoveObservation(&Fail);
    // `gold` still holds its change after the failure. An empty batch is enough to announce it, so
    // the journal hears the same change a second time.
    frame.BeginTransaction();
    frame.CommitTransaction();
    EXPECT_EQ(journal.Take(), "gold") << "the observers after the broken one had not heard";
}

TEST_F(Transactions, AScopeCommitsEvenWhenAnErrorEndsIt) {
    const auto change = [&] {
        const TransactionScope transaction(store);
        gold.SetVal(1);
        Fail();
    };
    EXPECT_THROW(change(), InvalidOperationError);
    EXPECT_EQ(journal.Take(), "gold");
}

TEST_F(Transactions, ObserversMayCommitAgainOrDestroyAMember) {
    auto doomed = std::make_unique<ObservableObject<int>>();
    store.Add(*doomed);
    doomed->Observe([&] { doomed.reset(); });
    // Commits the frame from inside its own commit. `gold` and `gems` must still be heard once
    // each, and nothing may stay open.
    gold.Observe([&] { frame.CommitTransaction(); });

    frame.BeginTransaction();
    gold.SetVal(1);
    gems.SetVal(1);
    doomed->SetVal(1);
    frame.CommitTransaction();
    EXPECT_EQ(journal.Take(), "gold; gems");
    EXPECT_FALSE(doomed);
    EXPECT_TRUE(frame.BeginTransaction());
}

TEST_F(Transactions, AMultiMapCommitsChildrenMadeInTheBatchOrDuringItsCommit) {
    ObservableMultiMap<int, int, int> items;
    EXPECT_FALSE(items.Remove(1, 1));
    items.BeginTransaction();
    items.GetChildDictionary(1).Put(10, 5);
    items.GetChildDictionary(1).Observe([&] {
        journal.Write("first");
        // This child appears while the map is already committing, and its change must be heard in
        // the same commit.
        items.GetChildDictionary(2).Observe(journal.Entry("second"));
        items.GetChildDictionary(2).Put(20, 5);
    });
    items.CommitTransaction();
    EXPECT_EQ(journal.Take(), "first; second");

    EXPECT_TRUE(items.Remove(2, 20));
    EXPECT_EQ(journal.Take(), "second");
}

TEST(ObserverController, StartsLatecomersAtOnceButNeverLate) {
    struct Observer : Object, IObserver {
        void StartObservation() override { calls += "start "; }
        void StartLateObservation() override { calls += "late "; }
        void StopObservation() override { calls += "stop"; }

        std::string calls;
    };
    const Ref<Observer> early = New<Observer>();
    const Ref<Observer> latecomer = New<Observer>();
    ObserverController controller;
    controller.AddObserver(early);
    controller.StopObservation();
    controller.StartObservation();
    controller.StartLateObservation();
    // Observation is running, so this observer starts at once. The late start has passed and is
    // not made up for.
    controller.AddObserver(latecomer);
    controller.StopObservation();
    EXPECT_EQ(early->calls, "start late stop");
    EXPECT_EQ(latecomer->calls, "start stop");
}

TEST(Aggregate, AMemberAddedAgainDuringTheCommitIsNotLeftOpen) {
    ObservableObject<int> earlier, later;
    AggregatedTransactional aggregate(earlier, later);
    // By now `earlier` has been committed, as it joined first. If adding it opened it again,
    // nothing would close it, and the last line would get false.
    later.Observe([&] { aggregate.Add(earlier); });
    aggregate.BeginTransaction();
    later.SetVal(1);
    aggregate.CommitTransaction();
    EXPECT_TRUE(earlier.BeginTransaction());
}

} // namespace
} // namespace Nuvo
