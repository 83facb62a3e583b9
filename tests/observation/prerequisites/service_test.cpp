/*
 * Checks the service that connects groups of prerequisites with the factories that evaluate them
 * and the drivers that announce changes. Setting the store's level makes its driver signal its
 * groups, and the service then runs the observers, which write to a journal. Evaluating a set goes
 * through the factories instead and needs no driver. Factories and observers belong to the service
 * and not to a test, so they outlive the fixture unless they are cleared.
 */
#include "foundation/singletons/singleton_utility.h"
#include "observation/observable_object.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_driver.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "tests/observation/journal.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Gives each id the same value, so whether a rule is met depends on its operand alone: with 5, "at
// least 5" is met and "at least 6" is not.
struct ConstantFactory : AbstractPrerequisiteGroupFactory {
    explicit ConstantFactory(int64_t value) : value(value) {}

    int64_t GetPrerequisiteValue(const BasicPrerequisite&) const override { return value; }
    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override {
        return rule.EvalById([&](int) { return value; });
    }

    int64_t value;
};

// Holds the reference that keeps the driver alive, since the fixture does not store the one it
// creates. The tests also use it to tear the driver down.
struct Store : Object {
    void AddLifecycleObserver(const Ref<IStoreLifecycleObserver>& observer) { driver = observer; }

    ObservableObject<int> level;
    Ref<IStoreLifecycleObserver> driver;
};

// One change of the level signals all three groups, whichever of them is being observed.
struct Driver : AbstractPrerequisiteDriver<Store> {
    explicit Driver(Store& store) : AbstractPrerequisiteDriver(store, {"levels", "ranks", "states"}) {}
    void Setup() override { Watch(observedStore->level); }
};

Ref<PrerequisiteSet> SetOf(std::string_view json) {
    return FromJson<Ref<PrerequisiteSet>>(json);
}

/// There are four prerequisite groups here. "levels" and "ranks" have a factory, which evaluates prerequisites, and a
/// driver, which notifies observers. "meta" has only a factory, and "states" only a driver.
struct Prerequisites : testing::Test {
    Prerequisites() {
        // The first factory of a group stays, so registering again for each test changes nothing;
        // each of them returns 5 anyway.
        for (const char* group : {"levels", "ranks", "meta"})
            PrerequisiteService::RegisterPrerequisiteGroupFactory(group, New<ConstantFactory>(5));
        New<Driver>(store)->OnStoreSetup();
    }
    // The observers write to this fixture's journal, so they have to go before its members are
    // destroyed.
    ~Prerequisites() override { PrerequisiteService::ClearObservations(); }

    Store store;
    Journal journal;
    LogCapture log;
};

TEST_F(Prerequisites, ASetStopsAtItsFirstUnmetGroup) {
    // "levels" is met because 5 is at least 5, and "ranks" is not. The evaluation stops there and
    // never reaches "unknown", hence no warning, while `IsSupported` still looks at that group.
    const auto set = SetOf(R"({"levels": {"ge": ["1", 5]}, "ranks": {"ge": ["1", 6]}, "unknown": {"all": []}})");
    const PrerequisiteSetEvalResult result = set->Eval();
    EXPECT_FALSE(result.met);
    EXPECT_THAT(result.unmetBasicPrerequisites.Keys(), ElementsAre("ranks"));
    EXPECT_EQ(result.unmetBasicPrerequisites.At("ranks").at(0), set->prerequisites.At("ranks"));
    EXPECT_THAT(log.TakeWarnings(), IsEmpty());
    EXPECT_FALSE(set->IsSupported());

    set->prerequisites.Remove("ranks");
    // An empty "all" would be met, but a group without a factory makes the set unmet and logs a
    // warning.
    EXPECT_FALSE(set->AreMet());
    EXPECT_THAT(log.TakeWarnings(), ElementsAre("Unsupported prerequisite group!unknown"));

    set->prerequisites.Remove("unknown");
    EXPECT_TRUE(set->AreMet());
    EXPECT_TRUE(set->IsSupported());
}

TEST_F(Prerequisites, TheFirstFactoryOfAGroupStaysAndDescribesItsLeaves) {
    // Has no effect. With 9 in place of 5, the rule "at least 8" would be met below.
    PrerequisiteService::RegisterPrerequisiteGroupFactory("levels", New<ConstantFactory>(9));
    const auto set = SetOf(R"({"levels": {"ge": ["1", 8]}})");
    const auto leaf = set->prerequisites.At("levels").Cast<BasicPrerequisite>();
    EXPECT_FALSE(set->AreMet());
    EXPECT_EQ(BasicPrerequisiteExtension::GetPrerequisiteDisplayValue(*leaf, "levels"), 5);
    EXPECT_EQ(BasicPrerequisiteExtension::GetPrerequisiteDisplayOperand(*leaf, "levels"), 8);
    // A factory has to provide names itself, and this one does not. A group without a factory is a
    // different error.
    EXPECT_THROW(BasicPrerequisiteExtension::GetPrerequisiteName(*leaf, "levels"), NotImplementedError);
    EXPECT_THROW(BasicPrerequisiteExtension::GetPrerequisiteValue(*leaf, "unknown"), ArgumentOutOfRangeError);
}

TEST_F(Prerequisites, GlobalObserversHearEveryGroupFirstAndOthersHearOnce) {
    // Kept in a variable because the same callback is needed to remove the observation later.
    const ObserverCallback<> screen = journal.Entry("screen");
    const auto set =
        SetOf(R"({"meta": {"all": []}, "levels": {"all": []}, "states": {"all": []}, "ranks": {"all": []}})");
    // Two of the four groups cannot be observed: "meta" has no driver and "states" has no factory.
    // Each logs an error, and the other two are observed all the same.
    PrerequisiteService::ObserveWithPrerequisiteSet(*set, screen);
    PrerequisiteService::ObservePrerequisiteGroup("states", journal.Entry("never"));
    PrerequisiteService::GlobalObserve(journal.Entry<std::string>("any"));
    EXPECT_THAT(log.TakeErrors(),
                ElementsAre(HasSubstr("meta from PrerequisiteSet Nuvo::PrerequisiteSet does not have a related"),
                            HasSubstr("states from PrerequisiteSet Nuvo::PrerequisiteSet not in supported"),
                            HasSubstr("states not in supported groups list")));

    store.level.SetVal(1);
    // "screen" observes both "levels" and "ranks" but runs once for the signal, after the global
    // observer has heard each group. That observer also hears "states", which has no factory.
    EXPECT_EQ(journal.Take(), R"(any "levels"; any "ranks"; any "states"; screen)");

    PrerequisiteService::RemoveObservation(screen);
    store.level.SetVal(2);
    EXPECT_EQ(journal.Take(), R"(any "levels"; any "ranks"; any "states")");
}

TEST_F(Prerequisites, ASignalSurvivesObserversThatFailOrSignalAgain) {
    // Signals another group from within a signal and then throws. The inner signal is complete
    // before the outer one goes on, and the exception is logged and does not keep "outer" from
    // running.
    PrerequisiteService::ObservePrerequisiteGroup("levels", [] {
        PrerequisiteService::NotifyPrerequisiteGroupObservers({"meta"});
        throw InvalidOperationError("broken");
    });
    PrerequisiteService::ObservePrerequisiteGroup("levels", journal.Entry("outer"));
    PrerequisiteService::ObservePrerequisiteGroup("meta", journal.Entry("inner"));
    store.level.SetVal(1);
    EXPECT_EQ(journal.Take(), "inner; outer");
    EXPECT_THAT(log.TakeErrors(),
                ElementsAre(HasSubstr("[PrerequisiteService] Error calling observer callback broken\n"), testing::_));
}

TEST_F(Prerequisites, ATornDownStoreNoLongerDrivesItsGroups) {
    PrerequisiteService::ObservePrerequisiteGroup("levels", journal.Entry("screen"));
    // After this, a change of the level is no longer signalled. "levels" has also lost its driver,
    // so observing it anew logs that the callback will not be fired.
    store.driver->OnStoreTeardown();
    store.level.SetVal(1);
    EXPECT_EQ(journal.Take(), "");
    PrerequisiteService::ObserveWithPrerequisiteSet(*SetOf(R"({"levels": {"all": []}})"), journal.Entry("late"));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("will never be fired")));
}

TEST_F(Prerequisites, ARestartForgetsObserversButNotFactories) {
    PrerequisiteService::ObservePrerequisiteGroup("levels", journal.Entry("screen"));
    PrerequisiteService::GlobalObserve(journal.Entry<std::string>("any"));
    // Drops the observers of single groups as well as the global ones. The factories stay, so the
    // rule below can still be evaluated without registering them again.
    SingletonUtility::ClearSingletonInstances();
    store.level.SetVal(1);
    EXPECT_EQ(journal.Take(), "");
    EXPECT_TRUE(SetOf(R"({"levels": {"ge": ["1", 5]}})")->AreMet());
}

} // namespace
} // namespace Nuvo
