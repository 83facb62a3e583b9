/*
 * Checks the registry behind plain singletons: the newest object replaces the one before, and a
 * restart runs in two passes, first the hooks that prepare and then the clears. Bank and Shop
 * write what they see into the shared steps, whose order the tests compare, so the fixture empties
 * it before each test.
 */
#include "foundation/singletons/singleton.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using testing::ElementsAre;

std::vector<std::string> steps;

struct Bank : Singleton<Bank> {
    void PreSingletonInstanceClear() override {
        if (fails)
            throw InvalidOperationError("not now");
    }

    void ClearSingletonInstance() override {
        steps.emplace_back("clear bank");
        // The override only records the step; the base call does the actual clearing.
        Singleton::ClearSingletonInstance();
    }

    bool fails = false;
};

struct Shop : Singleton<Shop> {
    // Asking for Bank from this hook shows whether another singleton is still reachable during the
    // first pass.
    void PreSingletonInstanceClear() override { steps.emplace_back(Bank::TryInstance() ? "sees bank" : "alone"); }
};

int gold = 0;
const ResetOnRestart resetGold([] { gold = 0; });

struct SingletonTest : testing::Test {
    SingletonTest() { steps.clear(); }
    ~SingletonTest() override { SingletonUtility::ClearSingletonInstances(); }
};

TEST_F(SingletonTest, TheNewestIsTheInstanceAndTheOnlyOneRegistered) {
    EXPECT_THROW(Bank::Instance(), NullReferenceError);
    const Handle<Bank> first = New<Bank>();
    EXPECT_EQ(first, &Bank::Instance());

    const Handle<Bank> second = New<Bank>();
    // Registering the same object twice must not clear it twice, so one step is expected below.
    SingletonUtility::RegisterSingleton(second);
    EXPECT_FALSE(first);
    EXPECT_EQ(second, &Bank::Instance());

    SingletonUtility::ClearSingletonInstances();
    EXPECT_THAT(steps, ElementsAre("clear bank"));
    EXPECT_FALSE(second);
}

// The second round shows that the reset of gold stays registered after a restart.
TEST_F(SingletonTest, EveryPreClearRunsBeforeAnyClearAndEveryRestartResetsStatics) {
    for (int restart = 0; restart < 2; ++restart) {
        steps.clear();
        gold = 5;
        const Ref<Bank> bank = New<Bank>();
        New<Shop>();

        SingletonUtility::PreSingletonInstancesClearOnly();
        EXPECT_EQ(gold, 5);
        SingletonUtility::ClearSingletonInstances();

        // Shop's hook ran once in the separate first pass and once more inside the full clear.
        EXPECT_THAT(steps, ElementsAre("sees bank", "sees bank", "clear bank"));
        EXPECT_EQ(Bank::TryInstance(), nullptr);
        EXPECT_EQ(Shop::TryInstance(), nullptr);
        EXPECT_EQ(gold, 0);
    }
}

TEST_F(SingletonTest, AHookThatThrowsLeavesTheRegistryForAnotherTry) {
    New<Bank>()->fails = true;
    EXPECT_THROW(SingletonUtility::ClearSingletonInstances(), InvalidOperationError);
    // The throw came before any clear, so the instance can still be reached and changed.
    Bank::Instance().fails = false;
    SingletonUtility::ClearSingletonInstances();
    EXPECT_THAT(steps, ElementsAre("clear bank"));
}

} // namespace
} // namespace Nuvo
