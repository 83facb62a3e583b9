/*
 * Checks how resources, energy and production timers move on between server reports, and what
 * follows from them: displayed amounts, notices to observers, pending notifications, prices and
 * prerequisites. The tests feed in reports or config through Receive helpers, let time pass with
 * RunSeconds, then read the singleton stores and controllers. Order matters: growth starts from
 * the latest accepted report, and a Spy's TakeCount covers just the notices since the previous
 * take.
 */
#include "game/common/records/reward_collecting_packet.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/inventory/model/inventory_api.h"
#include "game/inventory/model/player_balances.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/resource_update_controller.h"
#include "game/inventory/model/resource_utility.h"
#include "game/inventory/model/user_energy_extension.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "tests/game/inventory/inventory_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Adds the config switch and the controller that make displayed resource amounts grow.
class ProductionTest : public InventoryTest {
protected:
    void SetUp() override {
        InventoryTest::SetUp();
        ReceiveConfig(R"({"is_passive_resource_collection": true})");
        SceneNode::Create("Production")->AddComponent<ResourceUpdateController>();
    }

    static double Shown(int type) { return ResourceStore::Instance().GetDisplayedAmount(type); }
};

TEST_F(ProductionTest, ResourcesGrowOnceASecondUpToEitherCapUnlessInterrupted) {
    ReceiveResource(coins, 100, {{"rate", 2}, {"production_cap", 110}});
    ReceiveResource(snacks, 100, {{"rate", 2}, {"production_cap", 110}, {"cap", 105}});
    // Held across the tick to show that growth puts a new record into the store and leaves the old
    // one at 100.
    const Ref<UserResource> before = ResourceStore::Instance().displayedResources.At(coins);
    Spy spy(ResourceStore::Instance().displayedResources);
    // This span holds a single one-second tick, so coins go from 100 to 102, and two resources
    // growing together cause one notice.
    RunSeconds(1.5);
    EXPECT_NEAR(Shown(coins), 102, 0.2);
    EXPECT_EQ(before->amount, 100);
    EXPECT_EQ(spy.TakeCount(), 1);

    // Interrupted seconds are lost, not made up for: the next second gives 102 + 2 = 104, not 110.
    Receive(R"({"production_interrupted": 1})");
    RunSeconds(3);
    Receive(R"({"production_interrupted": 0})");
    RunSeconds(1);
    EXPECT_NEAR(Shown(coins), 104, 0.3);
    // Six more ticks would bring coins to 116, but the production cap holds them at 110. For
    // snacks the lower of 110 and 105 wins.
    RunSeconds(6);
    EXPECT_EQ(Shown(coins), 110);
    EXPECT_EQ(Shown(snacks), 105);

    Receive(R"({"resources": {"1": null}})");
    RunSeconds(1);
    EXPECT_THAT(ResourceStore::Instance().displayedResources.Keys(), ElementsAre(snacks));
}

TEST_F(ProductionTest, GreatAmountsGrowBySmallOnesAndWhatExceedsACapIsKept) {
    // A 32-bit float has steps of 8 at this size and would lose a gain of 0.25; here four ticks
    // must add up to one coin.
    ReceiveResource(coins, 100'000'001, {{"rate", 0.25}});
    ReceiveResource(snacks, 300, {{"rate", 2}, {"cap", 105}});
    RunSeconds(4.5);
    EXPECT_NEAR(Shown(coins), 100'000'002, 0.1);
    EXPECT_EQ(RewardService::GetRewardTypeDetailFactory(RewardType::RESOURCE).GetOwnedAmount(coins, 0), 100'000'002);
    // Being above the cap stops growth but does not cut the surplus down to 105.
    EXPECT_EQ(Shown(snacks), 300);
}

TEST_F(ProductionTest, APauseIsMadeUpForOnlyFromTheLastReport) {
    ReceiveResource(coins, 0, {{"rate", 1}});
    ReceiveResource(snacks, 0, {{"rate", 1}});
    // Snacks, last reported at 0 before the pause, get its 5 seconds plus one tick. Coins were
    // reported as 5 at its end and get just the tick, so both reach 6.
    ResourceUpdateController::Instance().SetEnabled(false);
    RunSeconds(5);
    ReceiveResource(coins, 5, {{"rate", 1}});
    ResourceUpdateController::Instance().SetEnabled(true);
    RunSeconds(1.5);
    EXPECT_NEAR(Shown(coins), 6, 0.2);
    EXPECT_NEAR(Shown(snacks), 6, 0.2);
}

TEST_F(InventoryTest, EnergyGrowsByIntervalsUpToTheCapOfItsAttribute) {
    ReceiveTownhall(1);
    ReceiveEnergy(10, 2);
    // The second argument repeats the 2 of the report before, and the amount stays 10; the later
    // report with 3 is accepted.
    ReceiveEnergy(45, 2);
    const UserEnergy& energy = *ResourceStore::Instance().userEnergy.At(1);
    // A unit takes 300 seconds, so 298 still show 10. 20000 seconds would give 76 but stop at the
    // cap of 50, and a negative offset takes nothing away.
    for (const auto& [offset, amount] : {std::pair(-900, 10), {298, 10}, {300, 11}, {360, 11}, {20000, 50}})
        EXPECT_EQ(UserEnergyExtension::GetDisplayedAmount(energy, offset), amount) << offset;
    EXPECT_NEAR(UserEnergyExtension::GetCurrentAmount(energy, true, 360), 11.2, 0.01);
    // 200 seconds remain to the next unit, and the 40 missing units need 40 * 300 - 100 = 11900.
    RunSeconds(100);
    EXPECT_NEAR(UserEnergyExtension::GetTimeToRefresh(energy).TotalSeconds(), 200, 1);
    EXPECT_NEAR(TimerTrackingController::Instance().GetTracker(TimerType::ENERGY, 1)->GetTimeRemaining(), 11900, 1);
    const std::vector<LocalNotification> pending = notifications.Pending().Values();
    ASSERT_EQ(pending.size(), 1u);
    EXPECT_EQ(pending[0].title, "Energy refilled!");
    EXPECT_NEAR((pending[0].deliveryTime - DateTime::UtcNow()).TotalSeconds(), 11900, 2);

    // 60 exceeds the cap of 50: the amount is kept, there is nothing to wait for, and the pending
    // notification is withdrawn.
    ReceiveEnergy(60, 3);
    const UserEnergy& overfull = *ResourceStore::Instance().userEnergy.At(1);
    EXPECT_EQ(UserEnergyExtension::GetDisplayedAmount(overfull), 60);
    EXPECT_EQ(UserEnergyExtension::GetTimeToFull(overfull), TimeSpan::Zero());
    EXPECT_EQ(UserEnergyExtension::GetRefreshInterval(overfull), -1);
    EXPECT_TRUE(notifications.Pending().IsEmpty());
}

TEST_F(InventoryTest, AnotherKindOfEnergyHasItsRecordsCapAndNoNotification) {
    ReceiveEnergy(19, 1, 2);
    EXPECT_NEAR(TimerTrackingController::Instance().GetTracker(TimerType::ENERGY, 2)->GetTimeRemaining(), 300, 1);
    EXPECT_TRUE(notifications.Pending().IsEmpty());
}

TEST_F(InventoryTest, AnObserverOfEnergyHearsReportsAndTicksUntilItStops) {
    const IRewardDetailFactory& factory = RewardService::GetRewardTypeDetailFactory(RewardType::ENERGY);
    ReceiveTownhall(2);
    std::vector<int64_t> heard;
    const Callback<> stop =
        factory.AddObservationOnAmountChange(1, [&](int64_t, int64_t now) { heard.push_back(now); });
    // Without an energy record, passing time causes no calls and the cap is 50; the report raises
    // it to 55.
    RunSeconds(2);
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_EQ(factory.GetOwnedCap(1, 0), 50);

    ReceiveEnergy(10, 1);
    EXPECT_EQ(factory.GetOwnedCap(1, 0), 55);
    EXPECT_EQ(heard.at(0), 10);
    RunSeconds(302);
    EXPECT_EQ(heard.back(), 11);
    stop();
    heard.clear();
    ReceiveEnergy(30, 2);
    RunSeconds(2);
    EXPECT_THAT(heard, IsEmpty());
}

TEST_F(ProductionTest, HoldingsTellOfAllThatCanBePaidWithAndOnlyOfWholeAmounts) {
    ReceiveTownhall(1);
    Spy spy;
    const Callback<> stop = PlayerBalances(spy.Observer<>());
    ReceiveItem(101, 3);
    EXPECT_EQ(spy.TakeCount(), 1);
    Receive(Answers::Points(7));
    EXPECT_EQ(spy.TakeCount(), 1);
    // The cap of 101 matters below: without it coins would gain a whole unit every five seconds
    // and add notices during the long energy wait.
    ReceiveResource(coins, 100, {{"rate", 0.2}, {"cap", 101}});
    EXPECT_EQ(spy.TakeCount(), 1);
    // 100.8 is still 100 whole coins, so no notice comes; two seconds later 101.2 is held at 101
    // and one does.
    RunSeconds(4);
    EXPECT_EQ(spy.TakeCount(), 0);
    RunSeconds(2);
    EXPECT_EQ(spy.TakeCount(), 1);

    ReceiveEnergy(10, 1);
    EXPECT_EQ(spy.TakeCount(), 1);
    RunSeconds(298);
    EXPECT_EQ(spy.TakeCount(), 0);
    RunSeconds(3);
    EXPECT_EQ(spy.TakeCount(), 1);
    stop();
    ReceiveItem(101, 4, 2);
    EXPECT_EQ(spy.TakeCount(), 0);
}

TEST_F(InventoryTest, ProductionIsAnnouncedOnceItCanBeCollectedAndCollectingEndsIt) {
    ReceiveConfig(R"({"unfolding_overrides": {"TAP_TO_COLLECT": 0}})");
    // The duration is 7200 / 2 = 3600 seconds, 600 of them gone. The 100 coins already held do not
    // shorten it.
    ReceiveResource(coins, 100, {{"rate", 2}, {"production_cap", 7200}, {"production_start_time", Now() - 600}});
    const auto tracker = TimerTrackingController::Instance().GetTracker(TimerType::RESOURCE, coins);
    EXPECT_EQ(tracker->GetDuration(), 3600);
    EXPECT_NEAR(tracker->GetTimeRemaining(), 3000, 1);
    EXPECT_TRUE(notifications.Pending().IsEmpty());

    ReceiveConfig(R"({"unfolding_overrides": {"TAP_TO_COLLECT": 1}})");
    UnfoldingStore::Instance().userUnfoldings.Put("TAP_TO_COLLECT", 1);
    EXPECT_EQ(notifications.Pending().Values().at(0).title, "Coins cap reached!");

    Outcome<Ref<RewardCollectingPacket>> outcome;
    ResourceAPI::CollectProducedResources(coins, outcome.Success());
    // The record in this answer has no rate or start time, so production is over and its
    // notification goes.
    ExpectCall("game/resource/collect_produced_resources/", {{"resource_type", coins}})
        .Answer(R"({"resources": {"1": {"resource_type": 1, "production_cap": 7200}}})");
    EXPECT_EQ(outcome.successes, 1);
    EXPECT_TRUE(notifications.Pending().IsEmpty());
}

TEST_F(InventoryTest, ProductionThatHasEndedDoesNotCountDown) {
    ReceiveResource(coins, 0, {{"rate", 1}, {"production_cap", 3}, {"production_start_time", Now()}});
    const auto tracker = TimerTrackingController::Instance().GetTracker(TimerType::RESOURCE, coins);
    while (tracker->State() != TimerState::STATE_FINISHED)
        RunSeconds(0.1);
    EXPECT_FALSE(tracker->IsOngoing());
}

TEST_F(InventoryTest, RulesAndPricesCountWholeResources) {
    // The rule works in hundredths of whole units: 499.99 counts as 49900 and fails, though 49999
    // would pass, and 500.9 counts as 50000.
    const auto rules = FromJson<Ref<PrerequisiteSet>>(R"({"user_resources": {"ge": ["2", 49950]}})");
    ReceiveResource(snacks, 499.99);
    EXPECT_FALSE(ResourceStore::Instance().HasEnoughResourcesForPostingGroupComment());
    ReceiveConfig(R"({"pricing": {"post_group_comment_resources_cost": [0, 500]}})");
    EXPECT_FALSE(rules->AreMet());
    EXPECT_FALSE(ResourceStore::Instance().HasEnoughResourcesForPostingGroupComment());
    ReceiveResource(snacks, 500.9);
    EXPECT_TRUE(rules->AreMet());
    EXPECT_TRUE(ResourceStore::Instance().HasEnoughResourcesForPostingGroupComment());
    ReceiveResource(snacks, 0);
    ReceiveConfig(R"({"pricing": {"post_group_comment_resources_cost": []}})");
    EXPECT_TRUE(ResourceStore::Instance().HasEnoughResourcesForPostingGroupComment()) << "it is free";
}

TEST_F(InventoryTest, ACostIsNamedByItsResources) {
    using enum ResourceType;
    // The zero cost is passed over, and of the two costs of 300 the first wins.
    EXPECT_EQ(ResourceUtility::GetResourceTypeAndCost(0, 300, 300, 100), std::pair(RES2, 300));
    EXPECT_EQ(ResourceUtility::GetResourceCostFormatted({{RES1, 0}, {RES3, 2500}, {RES4, 4}}),
              "2,500 Timber, 4 Status");
    EXPECT_EQ(ResourceUtility::GetResourceCostFormatted({{RES1, 0}}), "None");
}

} // namespace
} // namespace Pellory
