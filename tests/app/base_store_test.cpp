/*
 * Checks how stores take members from server answers and when they tell their observers. An answer
 * changes the values at once, but observers normally hear of it in the next frame, once for all
 * answers before it. `GoldStore` is a small store with one mirrored value, which tests create
 * after the fixture has started the application.
 */
#include "app/stores/base_ally_store.h"
#include "app/stores/base_user_store.h"
#include "net/remote_client.h"
#include "observation/prerequisites/base_prerequisite.h"
#include "observation/prerequisites/prerequisite_group_factory.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "tests/app/application_fixture.h"
#include "tests/observation/journal.h"
#include "tests/support/log_capture.h"

namespace Nuvo {
namespace {

// Each number makes a separate type with its own group name, such as "gold_2", so that one store
// can have several groups.
template <int number>
struct GoldGroup : AbstractPrerequisiteGroupFactory {
    static inline const std::string GROUP = "gold_" + std::to_string(number);

    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override {
        return rule.EvalById([](int) { return number; });
    }
};

class GoldStore : public BaseStore<GoldStore> {
public:
    GoldStore() {
        MirrorMember("gold", gold);
        // Both groups depend on the same value, so one change of `gold` affects both.
        AddPrerequisiteGroup<GoldGroup<1>>(gold);
        AddPrerequisiteGroup<GoldGroup<2>>(gold);
    }

    using StoreCore::storeTrx;
    ObservableObject<int> gold;
};

class Stores : public ApplicationTest {
protected:
    Handle<TestApplication> app = StartApplication();
    Journal journal;
};

TEST_F(Stores, ObserversHearAFramesAnswersOnce) {
    BaseUserStore& users = BaseUserStore::Instance();
    BaseAllyStore& allies = BaseAllyStore::Instance();
    users.observableGameUser.Observe(journal.Entry("user"));
    allies.observableAllyStatsInfo.Observe(journal.Entry("allies"));

    Deliver(R"({"user": {"user_id": 1}})");
    Deliver(R"({"user": {"user_id": 2, "username": "Ada"}})");
    // The value can be read at once, although no observer has been told yet.
    EXPECT_EQ(users.GetGameUser()->username, "Ada");
    EXPECT_EQ(journal.Take(), "");
    // The extra frames would reveal a repeated notification. Two answers must lead to a single
    // "user".
    RunFrames(3);
    EXPECT_EQ(journal.Take(), "user");
    // Neither answer had ally data, yet the version has risen, and by only 1 for both answers
    // together.
    EXPECT_EQ(allies.Version(), 1u);

    Receive(R"({"ally_stats_info": {"count": 1, "max_count": 5, "total_cost": 5000000000}})");
    EXPECT_EQ(journal.Take(), "allies");
    // This number does not fit into 32 bits, so the check fails if the cost is narrowed on its
    // way.
    EXPECT_EQ(allies.observableAllyStatsInfo.Val()->totalCost, 5'000'000'000);
}

TEST_F(Stores, WhoeverObservesSeveralOfItsPrerequisiteGroupsIsToldOnce) {
    const Ref<GoldStore> store = New<GoldStore>();
    // The same callback is given to both groups, which is why one change may run it only once.
    const ObserverCallback<> screen = journal.Entry("screen");
    for (const std::string& group : {GoldGroup<1>::GROUP, GoldGroup<2>::GROUP})
        PrerequisiteService::ObservePrerequisiteGroup(group, screen);
    Receive(R"({"gold": 5})");
    EXPECT_EQ(journal.Take(), "screen");
}

TEST_F(Stores, ObserversHearAnAnswerBeforeItsCaller) {
    New<GoldStore>()->gold.Observe(journal.Entry("observer"));
    server.Answer("earn", {{"gold", 5}});
    bool isAnswered = false;
    app->GetRemoteClient().PerformRemoteCall("earn", {},
                                             [&](const Value&) {
                                                 journal.Write("caller");
                                                 isAnswered = true;
                                             },
                                             {});
    ASSERT_TRUE(RunUntil([&] { return isAnswered; }));
    // Both hear of the same answer. The observer comes first, so a caller finds everything that
    // depends on the store up to date.
    EXPECT_EQ(journal.Take(), "observer; caller");
}

TEST_F(Stores, AnObserverThatThrowsDelaysTheOthersByOneFrame) {
    BaseUserStore::Instance().observableGameUser.Observe([] { throw Error("clumsy observer"); });
    New<GoldStore>()->gold.Observe(journal.Entry("gold"));
    LogCapture log;
    Receive(R"({"user": {}, "gold": 5})");
    // The error interrupts the notifications of the first frame, and "gold" follows in a later
    // one. The single logged error shows that the throwing observer is not called again.
    RunFrames(2);
    EXPECT_EQ(journal.Take(), "gold");
    EXPECT_EQ(log.TakeErrors().size(), 1u);
}

TEST_F(Stores, AStoreThatCommittedEarlyBatchesTheNextAnswerItself) {
    const Ref<GoldStore> store = New<GoldStore>();
    store->gold.Observe(journal.Entry("gold"));
    // Even an empty answer opens a transaction in the store, and the commit below ends it before
    // the frame does.
    Deliver("{}");
    store->storeTrx.CommitTransaction();
    Deliver(R"({"gold": 5})");
    // No frame has run, so the store has opened and committed a transaction for this answer by
    // itself. Version 2 counts the early commit and this one.
    EXPECT_EQ(journal.Take(), "gold");
    EXPECT_EQ(store->Version(), 2u);
}

struct TeardownWatcher : Object, IStoreLifecycleObserver {
    // Reads through `Instance()`, which gives the value 5 only if the store has not been removed
    // yet.
    void OnStoreTeardown() override { goldAtTeardown.push_back(GoldStore::Instance().gold); }

    std::vector<int> goldAtTeardown;
};

TEST_F(Stores, LifecycleObserversAreToldOnceWhileTheStoreIsStillThere) {
    // The handle shows at the end that the store is gone after the stop.
    const Handle<GoldStore> store = New<GoldStore>();
    const auto watcher = New<TeardownWatcher>();
    store->AddLifecycleObserver(watcher);
    // The second registration must have no effect, so the watcher records one 5 and not two.
    store->AddLifecycleObserver(watcher);
    Receive(R"({"gold": 5})");
    StopApplication();
    EXPECT_THAT(watcher->goldAtTeardown, testing::ElementsAre(5));
    EXPECT_FALSE(store);
}

} // namespace
} // namespace Nuvo
