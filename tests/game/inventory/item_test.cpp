#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/user_store.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/counter_unit_extension.h"
#include "game/inventory/model/inventory_item_datum.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/records/inventory_category.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "tests/game/inventory/inventory_fixture.h"

namespace Pellory {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr int speedup = 101;
constexpr int purseOfCoins = 201;
constexpr int fizzyDrink = 301;
constexpr int paperback = 401;
constexpr int polish = 701;

const CounterUnit& Item(int id) {
    return *InventoryService::GetItem(id);
}

TEST_F(InventoryTest, HoldingsMergeByTheirStampsAndAreIndexedWhileThereAreAny) {
    ItemStore& store = ItemStore::Instance();
    auto& experience = store.userItemsByType.GetChildDictionary(CounterUnit::Type::HeroExperienceItem);
    Spy spy(experience);
    ReceiveItem(paperback, 5, 60);
    ReceiveItem(paperback, 9, 50);
    EXPECT_EQ(InventoryService::GetOwnedHeroExperience(), 500);
    ReceiveItem(paperback, 3, 60);
    ReceiveItem(paperback, 3, 70);
    EXPECT_EQ(store.userItems.At(paperback)->lastModified, 70);
    EXPECT_EQ(spy.TakeCount(), 2);

    ReceiveItem(paperback, 0, 80);
    EXPECT_TRUE(store.userItems.Contains(paperback));
    EXPECT_TRUE(experience.IsEmpty());
    ReceiveItem(paperback, 1, 90);
    Receive(R"({"user_items": {"401": null}})");
    EXPECT_TRUE(store.userItems.IsEmpty());
    EXPECT_TRUE(experience.IsEmpty());

    Receive(R"({"group_items": {"701": {"count": 6, "last_modified": 5}}})");
    Receive(R"({"group_items": {"701": {"count": 1, "last_modified": 4}}})");
    EXPECT_EQ(store.groupItems.At(polish)->count, 6);
    ReceiveGameState("{}");
    EXPECT_TRUE(store.groupItems.IsEmpty());
}

TEST_F(InventoryTest, AHoldingThatCameBeforeItsItemIsIndexedOnceThatIsKnown) {
    constexpr CounterUnit::Type type = CounterUnit::Type::HeroExperienceItem;
    ReceiveItem(77, 2);
    InventoryService::LogUserItems();
    EXPECT_THAT(log.TakeWarnings(), ElementsAre(HasSubstr("USER ITEMS: Unknown item 77: 2")));
    EXPECT_EQ(InventoryService::GetItemsOfType(type).front()->id, paperback);

    ReceiveTables(R"({"items": {"77": {"id": 77, "type": 101, "value": 10.5, "active": true}}})");
    EXPECT_EQ(InventoryService::GetOwnedHeroExperience(), 21);
    EXPECT_EQ(InventoryService::GetItemsOfType(type).front()->id, 77);
}

TEST_F(InventoryTest, ItemsAreChosenLargestFirstAndToppedUpWithTheSmallest) {
    ReceiveTables(R"({"items": {
        "1": {"id": 1, "type": 104, "resource_type": 2, "value": 100, "active": true},
        "2": {"id": 2, "type": 104, "resource_type": 2, "value": 1000, "active": true},
        "3": {"id": 3, "type": 104, "resource_type": 2, "active": true}}})");
    for (const auto& [id, count] : {std::pair(1, 10), {2, 2}, {3, 4}, {purseOfCoins, 9}})
        ReceiveItem(id, count);
    const struct {
        int amount;
        bool overfill;
        const char* counts;
        int filled;
    } cases[] = {{2550, false, R"({"2":2,"1":5})", 2500},
                 {2550, true, R"({"2":2,"1":6})", 2600},
                 {9000, true, R"({"2":2,"1":10})", 3000},
                 {0, true, "{}", 0}};
    for (const auto& [amount, overfill, counts, filled] : cases) {
        const auto chosen =
            InventoryService::GetAutoItemsGrantingReward(RewardType::RESOURCE, snacks, amount, overfill);
        EXPECT_EQ(ToJson(chosen.counts), counts) << amount;
        EXPECT_EQ(chosen.filledRewardAmount, filled) << amount;
    }
    ReceiveItem(1, 20'000'000);
    EXPECT_EQ(InventoryService::GetAutoItemsGrantingReward(RewardType::RESOURCE, snacks, 1'677'723'900, true).counts[1],
              16'777'219);
    EXPECT_THROW(InventoryService::GetItemsGrantingReward(RewardType::ITEM, 1), NotImplementedError);
}

TEST_F(InventoryTest, StarterAvatarsAreOfferedOnlyUntilOneIsChosen) {
    const auto available = [] {
        std::vector<int> ids;
        for (const Ref<AvatarCounterUnit>& avatar : InventoryService::GetAvailableAvatars())
            ids.push_back(avatar->id);
        return ids;
    };
    ReceiveTables(R"({"items": {"9": {"id": 9, "type": 2, "starter_avatar": true, "active": true}}})");
    EXPECT_THAT(available(), testing::IsSupersetOf({9, 611, 612}));
    EXPECT_THAT(available(), testing::Not(testing::Contains(613)));
    UserStore::Instance().GetGameUser()->avatarId = 611;
    ReceiveItem(613, 1);
    EXPECT_THAT(available(), testing::IsSupersetOf({611, 612, 613}));
    EXPECT_THAT(available(), testing::Not(testing::Contains(9)));
    ReceiveTables(R"({"items": {"611": {"id": 611, "type": 2, "free": true}, "613": {"id": 613, "type": 2}}})");
    EXPECT_THAT(available(), testing::Not(testing::Contains(611)));
    EXPECT_THAT(available(), testing::Contains(613)) << "withdrawn, but the player's own";
}

TEST_F(InventoryTest, AListedItemIsBoughtAndUsedAndTheAnswersMoveTheStoresAndRules) {
    const auto rules = FromJson<Ref<PrerequisiteSet>>(R"({"items_owned": {"ge": ["201", 3]}})");
    Spy spy;
    PrerequisiteService::ObserveWithPrerequisiteSet(*rules, spy.Observer());
    const Ref<BasicPrerequisite> leaf = rules->Eval().unmetBasicPrerequisites.At("items_owned").at(0);
    EXPECT_EQ(BasicPrerequisiteExtension::GetPrerequisiteName(*leaf, "items_owned"), "3 Purse of Coins");

    const auto entries = InventoryCategoryExtension::GetItemData(*FromJson<Ref<InventoryCategory>>(R"({"id": 2})"));
    ASSERT_EQ(entries.size(), 6u);
    const InventoryItemDatum& purse = entries.front();
    std::vector<int64_t> completed;
    InventoryItemDatumExtension::PurchaseWithPoints(purse, 3, [&](const auto&, int n) { completed.push_back(n); });
    ExpectCall("game/item/purchase_items_with_points/", {{"item_id", purseOfCoins}, {"amount", 3}}).Answer(R"({
        "user_items": {"201": {"counter_unit_id": 201, "count": 3}}, "bank_account": {"points": 70, "version": 1}})");
    EXPECT_EQ(BankStore::Instance().Points(), 70);
    EXPECT_TRUE(rules->AreMet());

    InventoryItemDatumExtension::Consume(purse, 2, nullptr,
                                         [&](const auto&, int64_t n, const Value&) { completed.push_back(n); });
    ExpectCall("game/resource/use_resource_tokens/", {{"resource_token_id", purseOfCoins}, {"amount", 2}}).Answer(R"({
        "user_items": {"201": {"counter_unit_id": 201, "count": 1}},
        "resources": {"1": {"resource_type": 1, "amount": 1000}}})");
    EXPECT_EQ(ResourceStore::Instance().GetDisplayedAmount(coins), 1000);
    EXPECT_FALSE(rules->AreMet());
    EXPECT_EQ(spy.TakeCount(), 2);
    EXPECT_THAT(completed, ElementsAre(3, 2));

    Outcome<> outcome;
    CounterUnitExtension::Consume(Item(fizzyDrink), 1, nullptr, outcome.Success(), outcome.Failure());
    ExpectCall("game/resource/use_energy_items/", {{"energy_item_id", fizzyDrink}, {"amount", 1}}).Refuse("None left");
    EXPECT_THAT(outcome.failures, ElementsAre("None left"));
}

TEST_F(InventoryTest, ASpeedupGoesToItsTimersFeatureAndEveryUseThatCannotBeMadeFails) {
    ReceiveResource(coins, 0);
    ReceiveRow("constructions", 1, {{"land_id", 1}, {"level", 2}, {"completion_date", Now() + 600}});
    Receive(DictionaryRef{
        {"research", DictionaryRef{{"research_id", 101}, {"level", 1}, {"completion_date", Now() + 600}}}});
    const TimerTrackingController& timers = TimerTrackingController::Instance();
    const Ref<AbstractTimerTracker> research = timers.GetTracker(TimerType::RESEARCH, 101);
    Outcome<> outcome;
    const auto use = [&](int itemId, int amount, const Ref<Object>& context) {
        CounterUnitExtension::Consume(Item(itemId), amount, context, outcome.Success(), outcome.Failure());
    };

    use(speedup, 1, timers.GetTracker(TimerType::CONSTRUCTION, 1));
    use(speedup, 1, research);
    EXPECT_THAT(UntakenCalls(), ElementsAre(HasSubstr("construction"), HasSubstr("research")));
    TakeCall(UntakenCalls().at(0)).Answer();
    TakeCall(UntakenCalls().at(0)).Answer(R"({"researches": []})");
    EXPECT_EQ(outcome.successes, 2);

    use(purseOfCoins, 0, nullptr);
    EXPECT_THAT(std::exchange(outcome.failures, {}), ElementsAre("must use at least one item."));
    use(polish, 1, nullptr);
    use(speedup, 1, nullptr);
    use(speedup, 1, timers.GetTracker(TimerType::RESOURCE, coins));
    use(speedup, 1, research);
    EXPECT_THAT(outcome.failures, testing::AllOf(testing::SizeIs(4), Each("cannot use item")));
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(InventoryTest, TheBankTakesOnlyNewerAccountsAndItsPointsCanBeObservedAsAReward) {
    const IRewardDetailFactory& premium = RewardService::GetRewardTypeDetailFactory(RewardType::PREMIUM);
    std::vector<int64_t> heard;
    const Callback<> stop =
        premium.AddObservationOnAmountChange(0, [&](int64_t, int64_t now) { heard.push_back(now); });
    for (const auto& [version, points] : {std::pair(0, 1), {7, 20}, {5, 3}, {7, 4}, {8, 30}})
        Receive(DictionaryRef{{"bank_account", DictionaryRef{{"points", points}, {"version", version}}}});
    stop();
    ReceiveGameState(R"({"bank_account": {"points": 40, "version": 9}})");
    EXPECT_THAT(heard, ElementsAre(20, 30));
    EXPECT_EQ(premium.GetOwnedAmount(0, 15), 25);
    EXPECT_EQ(premium.GetOwnedAmount(0, 41), 0);
    EXPECT_EQ(premium.GetDetail(0)->name, "Gems");
}

TEST_F(InventoryTest, AnItemDescribesItselfAsARewardAndAnUnknownOneDoesNotFail) {
    const IRewardDetailFactory& items = RewardService::GetRewardTypeDetailFactory(RewardType::ITEM);
    ReceiveTables(R"({"items": {"9": {"id": 9, "type": 1, "asset_name": "Small", "foreground_asset": "Large",
                                      "active": true, "invisible": true, "max_count": 3}}})");
    EXPECT_EQ(items.GetDetail(9)->assetName, "Large");
    EXPECT_EQ(items.GetDetail(polish)->assetName, "Items/Polish");
    EXPECT_FALSE(items.ShouldDisplayReward(9));
    EXPECT_FALSE(items.GetDetail(77));
    for (const auto& [id, cap] : {std::pair(9, 3), {polish, -1}, {77, 0}})
        EXPECT_EQ(items.GetOwnedCap(id, 0), cap) << id;
}

TEST_F(InventoryTest, AResearchIsAffordableOnceEveryResourceAndItemIsThere) {
    const auto canAfford = [] {
        const Ref<Requirement> research = RequirementTechTreeUtils::GetRequirement(101);
        return RequirementLevelExtension::PrerequisitesMetAndCanAfford(*research->levels.At(1));
    };
    ReceiveTables(R"({"requirements": {"101": {"id": 101, "type": 2, "levels": {
        "1": {"cost_res1": 150, "cost_res2": 75, "cost_counter_unit": {"701": 2}}}}}})");
    ReceiveResource(coins, 150);
    ReceiveResource(snacks, 74.9);
    ReceiveItem(polish, 2);
    EXPECT_FALSE(canAfford());
    ReceiveResource(snacks, 75);
    EXPECT_TRUE(canAfford());
    ReceiveItem(polish, 1);
    EXPECT_FALSE(canAfford());
}

TEST_F(InventoryTest, AConstructionIsAffordableOnceEveryResourceIsThere) {
    const auto canAfford = [] {
        std::vector<Ref<Reward>> costs;
        int type = 0;
        for (const float cost : CityService::GetBuildingUpgradeCosts(*CityStore::Instance().userLands.At(1)))
            costs.push_back(New<Reward>(RewardType::RESOURCE, ++type, static_cast<int64_t>(cost)));
        return ICloneableRewardExtensions::CanAfford(costs);
    };
    ReceiveTables(R"({"buildings": {"1": {"id": 1, "type": 100, "stats": {
        "1": {}, "2": {"cost_res1": 400, "cost_res3": 200}, "3": {"cost_res1": 900}}}}})");
    ReceiveTownhall(1);
    ReceiveResource(coins, 400);
    EXPECT_FALSE(canAfford());
    ReceiveResource(timber, 200);
    EXPECT_TRUE(canAfford());
    ReceiveTownhall(2);
    EXPECT_FALSE(canAfford());
}

TEST_F(InventoryTest, AWithdrawnItemIsOfferedForNothing) {
    for (const CounterUnit::Type type : {CounterUnit::Type::HeroExperienceItem, CounterUnit::Type::SpeedupToken,
                                         CounterUnit::Type::Teleport, CounterUnit::Type::Shield}) {
        ReceiveTables(Format(R"({{"items": {{"77": {{"id": 77, "type": {0}, "sort_type": -1, "value": 1}}}}}})",
                             static_cast<int>(type)));
        for (const Ref<CounterUnit>& item : InventoryService::GetItemsOfType(type))
            EXPECT_NE(item->id, 77) << EnumName(type);
    }
}

} // namespace
} // namespace Pellory
