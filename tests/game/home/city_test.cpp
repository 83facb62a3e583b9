/*
 * Plays the server against the model of the home: the tests feed in JSON answers or tables and
 * read what the services make of them. An answer lands in the stores, from which CityService, the
 * timers, the notifications, the attributes, the badges and the prerequisite rules draw their
 * results. Calls to CityAPI are caught with ExpectCall, which checks the path and fields and can
 * answer with new state. Rules see a land as its state plus, once it is built, its level, so 602
 * is a built land at level 2.
 */
#include "app/achievements/achievement_config_asset.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/records/reward.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/home/model/building_extension.h"
#include "game/home/model/city_api.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/model/construction_speedup_token_consumption_controller.h"
#include "game/home/model/home_attribute_driver.h"
#include "game/home/model/home_timers.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/home/ui/home_badges.h"
#include "game/home/ui/home_prerequisites.h"
#include "game/inventory/records/counter_unit.h"
#include "game/store/records/product_details.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

/// An answer with the progress in the story that the Living Room needs for its upgrades to the levels 3 and 5.
constexpr const char* storyAsksForTheLivingRoom = R"({"story_quests": {
    "results": {"1": {"quest_id": 1, "completed_count": 1}, "8": {"quest_id": 8, "completed_count": 1}},
    "stage_results": {"303": {"stage_id": 303, "started_count": 1}, "904": {"stage_id": 904, "started_count": 1}}}})";

/// Returns an answer with a land and its building, which has the same id.
std::string Room(int id, int level, int rowVersion = 1) {
    // State 600 is the built one, the state in which a level counts. A stored land gives way to an
    // answer whose row version is equal or higher, so the default of 1 is enough for repeated
    // updates.
    const DictionaryRef land{
        {"land_id", id}, {"state", 600}, {"building_id", id}, {"building_level", level}, {"row_version", rowVersion}};
    return ToJson(DictionaryRef{{"user_lands", DictionaryRef{{std::to_string(id), land}}}});
}

// Returns an answer with a construction under way, where `level` is the level being built. The
// start is derived as 600 seconds before the end, so a completion date of Now() + 50 describes
// work that began 550 seconds ago.
std::string Upgrading(int id, int level, int completionDate) {
    const DictionaryRef construction{{"land_id", id},
                                     {"level_regen_unit_id", id},
                                     {"level", level},
                                     {"start_date", completionDate - 600},
                                     {"completion_date", completionDate}};
    return ToJson(DictionaryRef{{"constructions", DictionaryRef{{std::to_string(id), construction}}}});
}

// Parses a rule from JSON and evaluates it against the current stores. The doubled braces stand
// for single ones: land 1 and operand 602 give {"land_states": {"ge": ["1", 602]}}.
bool IsMet(std::string_view group, int landId, int operand) {
    return FromJson<Ref<PrerequisiteSet>>(Format(R"({{"{0}": {{"ge": ["{1}", {2}]}}}})", group, landId, operand))
        ->AreMet();
}

// Returns a single rule to hand to a group's factory. Without an operand it has nothing to compare
// with, and its name must come out empty.
Ref<BasicPrerequisite> Leaf(std::optional<int> landId, std::optional<int> operand) {
    const auto leaf = New<BasicPrerequisite>();
    leaf->prerequisiteId = landId;
    leaf->operand = operand;
    return leaf;
}

template <class Source>
Handle<Source> StartBadge() {
    const Handle<Source> source = SceneNode::Create("Badge")->AddComponent<Source>();
    source->StartObserving();
    return source;
}

using CityTest = GameTest;

TEST_F(CityTest, AConstructionIsStartedSpedUpAndCompleted) {
    ReceiveGameState(Room(1, 1));
    const auto menuBadge = StartBadge<ConstructionTimerMenuButtonBadgeDataSource>();
    const auto roomBadge = StartBadge<UpgradableRoomBadgeDataSource>();
    // Reads both counts anew at each call, the menu's first and then the rooms'. The pairs below
    // follow the construction from a free slot to its completion.
    const auto badges = [&] { return std::pair(menuBadge->GetCount(), roomBadge->GetCount()); };
    Spy landRules;
    PrerequisiteService::ObservePrerequisiteGroup("land_states", landRules.Observer());
    EXPECT_EQ(badges(), std::pair(1, 1));
    Spy constructionRules;
    PrerequisiteService::ObservePrerequisiteGroup("construction", constructionRules.Observer());
    Spy levelRules;
    PrerequisiteService::ObservePrerequisiteGroup("inprogress_building_level", levelRules.Observer());

    const int end = Now() + 600;
    CityAPI::StartBuildingConstruction(/*landId=*/1, /*buildingId=*/1, /*buildingLevel=*/2, /*usePoints=*/false, {}, {},
                                       /*retry=*/true);
    ExpectCall("game/city/start_building_construction/",
               {{"land_id", 1}, {"building_id", 1}, {"building_level", 2}, {"use_points", false}})
        .Answer(Upgrading(1, 2, end));
    const Ref<ConstructionTimerTracker> tracker = CityService::GetBuildingTrackerClosestToFinishing();
    EXPECT_EQ(std::pair(constructionRules.TakeCount(), levelRules.TakeCount()), std::pair(1, 1));
    EXPECT_EQ(tracker->State(), TimerState::STATE_RUNNING);
    EXPECT_EQ(tracker->GetFireResultValue(), 2);
    EXPECT_EQ(TimerTrackerExtension::GetModelAssetInfo(*tracker)->name, "Living Room");
    EXPECT_EQ(badges(), std::pair(0, 0));
    EXPECT_TRUE(IsMet("inprogress_building_level", 1, 2) && IsMet("construction", 1, 2));
    // The land stays at 601 while the work runs. Only the rules about work in progress see level
    // 2, so nothing that needs the finished level opens early.
    EXPECT_FALSE(IsMet("land_states", 1, 602));
    const LocalNotification notification = notifications.Pending().Values().at(0);
    EXPECT_EQ(notification.body, "Living Room level 2 is ready to complete!");

    CounterUnit token;
    token.id = 101;
    New<ConstructionSpeedupTokenConsumptionController>()->Consume(token, 9, *tracker, {}, {});
    // The request carries the completion date from before the speed-up. The answer moves it by 540
    // seconds, 60 for each of the 9 tokens, and the pending notification must move as far under
    // its old id.
    ExpectCall("game/city/speedup_building_construction_token/",
               {{"land_id", 1}, {"speedup_token_id", 101}, {"amount", 9}, {"expected_completion_date", end}})
        .Answer(Upgrading(1, 2, end - 540));
    EXPECT_EQ(notifications.Pending().At(notification.id).deliveryTime, notification.deliveryTime.AddSeconds(-540));
    // 600 - 540 leaves 60 seconds, so 61 is just past the end. The timer finishes, but the land
    // keeps its old level until the completion is requested.
    RunSeconds(61);
    EXPECT_EQ(tracker->State(), TimerState::STATE_FINISHED);
    EXPECT_EQ(badges(), std::pair(1, 1)) << "it waits to be completed";
    EXPECT_EQ(landRules.TakeCount(), 0);

    CityAPI::CompleteBuildingConstruction(1, {}, {}, true);
    // The new level and the end of the work arrive separately: this brings the land, and the
    // answer below only removes the construction. The row version is 1 again, which is accepted
    // because it equals the stored one.
    Deliver(Room(1, 2));
    ExpectCall("game/city/complete_building_construction/", {{"land_id", 1}})
        .Answer(R"({"constructions": {"1": null}})");
    EXPECT_EQ(tracker->State(), TimerState::STATE_CLEANED);
    EXPECT_EQ(AttributeService::Query("townhall_level"), 2);
    EXPECT_EQ(landRules.TakeCount(), 1);
    // The level rule still holds at 2, now through the built level. The construction rule fails
    // even for level 1, because no work is left.
    EXPECT_TRUE(IsMet("land_states", 1, 602) && IsMet("inprogress_building_level", 1, 2));
    EXPECT_FALSE(IsMet("construction", 1, 1));
    EXPECT_EQ(badges(), std::pair(1, 0));
    Receive(storyAsksForTheLivingRoom);
    Receive(Room(2, 5));
    EXPECT_EQ(badges(), std::pair(1, 1));
}

TEST_F(CityTest, LandsMergeByRowVersionAndGrantOnlyWhileBuilt) {
    achievementConfig->achievements = {
        {.achievementTarget = "living_room_level", .requiredValue = 3, .googleAchievementId = "cosy"}};
    RunFrames();
    Receive(Room(2, 4));
    EXPECT_THAT(gamesService.unlocked, IsEmpty());
    Receive(Room(1, 2, 7));
    // Version 5 is older than the stored 7, so this level 5 is dropped. The next answer has
    // version 7 again and does replace the land, which unlocks the achievement at level 3.
    Receive(Room(1, 5, 5));
    EXPECT_EQ(CityService::GetTownhallLevel(), 2);
    Receive(Room(1, 3, 7));
    EXPECT_EQ(CityService::GetTownhallLevel(), 3);
    EXPECT_THAT(gamesService.unlocked, ElementsAre("cosy"));

    Receive(Room(99, 1));
    // Neither a null map nor an empty one clears the lands, not even in a full game state. The
    // keys stay in the order of their first arrival.
    Receive(R"({"user_lands": null})");
    ReceiveGameState(R"({"user_lands": {}})");
    EXPECT_THAT(CityStore::Instance().userLands.Keys(), ElementsAre(2, 1, 99));
    EXPECT_FALSE(CityService::CanBuildingBeUpgradedRightNow(99));
    EXPECT_THAT(CityService::PostableUserLands(), IsEmpty());

    // A null for a single land does remove it. Land 1 falls back to state 500 with level 3 still
    // in its data, and the attribute must read 0 all the same.
    Receive(
        R"({"user_lands": {"2": null, "1": {"land_id": 1, "state": 500, "building_id": 1, "building_level": 3, "row_version": 8}}})");
    EXPECT_THAT(CityStore::Instance().userLands.Keys(), ElementsAre(1, 99));
    EXPECT_EQ(AttributeService::Query("townhall_level"), 0);
}

TEST_F(CityTest, RemovingWorkEndsItsTimerAndItsNotification) {
    // Land 77 was not received, so the text says plain "Room" where a known land would give its
    // room's name.
    Receive(Upgrading(77, 3, Now() + 50));
    EXPECT_EQ(notifications.Pending().Values().at(0).body, "Room level 3 is ready to complete!");
    Receive(Format(R"({{"explorations": {{"13": {{"land_id": 13, "completion_date": {0}}}}}}})", Now() + 50));
    // The tracker is kept from before the removal, so that its last state can still be read
    // afterwards. It runs although the answer gave no start date.
    const auto exploration = TimerTrackingController::Instance().GetTracker(TimerType::EXPLORATION, 13);
    EXPECT_TRUE(exploration->IsOngoing());
    EXPECT_EQ(exploration->GetFireResultId(), 13);

    Receive(R"({"constructions": {"77": null}, "explorations": {"13": null}})");
    EXPECT_TRUE(notifications.Pending().IsEmpty());
    EXPECT_EQ(exploration->State(), TimerState::STATE_CLEANED);
}

TEST_F(CityTest, UpgradesGoCheapestFirstAndTakeASlot) {
    // Level 2 of building 5 asks for 605 on land 1. That land has 602 here and 604 later, so the
    // requirement stays unmet.
    ReceiveTables(R"({
        "buildings": {"5": {"id": 5, "type": 100, "stats": {"1": {}, "2": {"cost_res1": 1, "level_requirement_id": 50}}}},
        "requirements": {"50": {"id": 50, "levels": {"2": {"prerequisites": {"land_states": {"ge": ["1", 605]}}}}}}})");
    Receive(storyAsksForTheLivingRoom);
    for (const auto& [id, level] : {std::pair(5, 1), {1, 2}, {4, 1}, {3, 1}, {2, 5}})
        Receive(Room(id, level));
    // The lands arrived as 5, 1, 4, 3, 2, so this order is not that of arrival. Land 5 is listed
    // although its requirement is unmet.
    EXPECT_THAT(CityService::GetLandIdsWhoseBuildingHasNextLevel(), ElementsAre(3, 4, 1, 5));
    EXPECT_FALSE(CityService::CanBuildingBeUpgradedRightNow(5));

    // One construction fills the only slot, so land 3 has to wait. Land 1 at level 4 brings a
    // second slot, which opens land 3 but not land 4, whose own work is still running.
    Receive(Upgrading(4, 2, Now() + 100));
    EXPECT_FALSE(CityService::CanBuildingBeUpgradedRightNow(3));
    Receive(Room(1, 4));
    EXPECT_EQ(CityService::GetConstructionSlotCount(), 2);
    EXPECT_TRUE(CityService::CanBuildingBeUpgradedRightNow(3));
    EXPECT_FALSE(CityService::CanBuildingBeUpgradedRightNow(4));

    Receive(Upgrading(3, 2, Now() + 50));
    EXPECT_THAT(CityService::GetLandIdsWhoseBuildingHasNextLevel(), ElementsAre(1, 5));
    // Land 4 came first and ends in 100 seconds; land 3 came second and ends in 50. Indices count
    // from 0 and don't follow arrival: 1 gives land 4, and 2 is past the end and gives nothing.
    EXPECT_EQ(CityService::GetOngoingConstruction()->landId, 4);
    EXPECT_EQ(CityService::GetShortestOngoingConstruction()->landId, 3);
    EXPECT_EQ(CityService::GetOngoingConstructionAtIndex(1)->landId, 4);
    EXPECT_FALSE(CityService::GetOngoingConstructionAtIndex(2));

    Receive(R"({"user_lands": {"12": {"land_id": 12, "state": 300}, "6": {"land_id": 6, "state": 300}}})");
    EXPECT_EQ(CityService::GetExplorableLandId(), 6);
}

TEST_F(CityTest, SlotOffersHideWhileTheMostConstructionsRun) {
    // The table ties the product "builder" to construction slots. Its offer stays with one
    // construction running and goes with two, while a product without that attribute is not held
    // back.
    ReceiveTables(R"({"iap_subscription_attributes": {"builder": [{"attribute_key": "construction_slots"}]}})");
    LocalStoreProductDetails builder, other;
    builder.productId = "builder";
    Receive(Upgrading(1, 2, Now() + 50));
    EXPECT_TRUE(CityService::ShouldShowExtraConstructionSlotProduct(builder));
    Receive(Upgrading(2, 2, Now() + 50));
    EXPECT_FALSE(CityService::ShouldShowExtraConstructionSlotProduct(builder));
    EXPECT_TRUE(CityService::ShouldShowExtraConstructionSlotProduct(other));
}

TEST_F(CityTest, TheCatalogueFollowsTheTables) {
    EXPECT_FALSE(CityService::IsEnforcedLand(8));
    // Buildings 21 and 22 share requirement 60, whose first level is bound to land 8 and whose
    // other levels name no land, so both fit lands 8 and 9. The sort type puts 22 first. Building
    // 23 points to requirement 69, which the tables lack; that is logged and the rest still loads.
    ReceiveTables(R"({
        "buildings": {
            "21": {"id": 21, "type": 10, "sort_type": 2, "stats": {"0": {"level_requirement_id": 61}, "1": {"count_requirement_id": 60}}},
            "22": {"id": 22, "type": 10, "sort_type": 1, "stats": {"0": {"level_requirement_id": 62}, "1": {"count_requirement_id": 60}}},
            "23": {"id": 23, "type": 100, "stats": {"1": {"count_requirement_id": 69}}}},
        "requirements": {
            "60": {"id": 60, "levels": {"1": {"required_land_id": 8}, "2": {}, "3": {}}},
            "61": {"id": 61, "levels": {"1": {"prerequisites": {"requirements": {"ge": ["900", 4]}}}}},
            "62": {"id": 62, "levels": {"1": {"prerequisites": {"requirements": {"ge": ["900", 2]}}}}}}})");
    const auto& buildings = TechTreeStore::Tables().buildings;
    EXPECT_TRUE(CityService::IsEnforcedLand(8));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("missing for requirement id: 69")));
    for (const int landId : {8, 9})
        EXPECT_THAT(CityService::ConstructableBuildingsForLand(landId), ElementsAre(buildings[22], buildings[21]));
    EXPECT_EQ(CityService::GetBuildingForRequirementId(61), buildings[21]);
    Receive(Room(13, 1));
    Receive(Room(14, 1));
    // Building 22 asks for 2 and building 21 for 4, so the lower demand comes next. Once 22
    // stands, even at level 0, the answer moves on to 4.
    EXPECT_EQ(CityService::GetNextPostBuildingToUnlock()->operand, 2);
    Receive(Room(22, 0));
    EXPECT_EQ(CityService::GetNextPostBuildingToUnlock()->operand, 4);
}

TEST_F(CityTest, ALevelRewardsTheRoundedInfluenceThatItAdds) {
    ReceiveTables(R"({"buildings": {"5": {"id": 5, "stats": {
        "1": {"attributes": {"protected_status_addition": 2.5}},
        "2": {"attributes": {"protected_status_addition": 5.5}},
        "3": {}}}}})");
    // Each level's total is rounded before the subtraction, with halves going to the even number.
    // Level 1 has 2.5, which gives 2; level 2 has 5.5, which gives 6 - 2 = 4, whereas rounding the
    // difference would give 3. Level 3 has no influence and yields no reward rather than a
    // negative one.
    const auto rewardsAt = [&](int level) {
        Receive(Room(5, level));
        return UserLandStateExtension::GetLandUpgradeRewards(*CityStore::Instance().userLands.At(5));
    };
    EXPECT_EQ(rewardsAt(1).at(0)->amount, 2);
    EXPECT_EQ(rewardsAt(2).at(0)->amount, 4);
    EXPECT_THAT(rewardsAt(3), IsEmpty());
}

TEST_F(CityTest, FurnitureSpeedsUpOnlyItsOwnRoom) {
    // A value of 10000 doubles the speed: 101 / 2 = 50.5, which becomes 50. The hero's bonus must
    // not join in, or land 7 would get 101 / 3, nor may it reach land 8 through the equal id.
    AttributeStore::Instance().WriteAttributesToStore({{"construction_speed", 10000}},
                                                      {AttributeSourceType::SOURCE_TYPE_EQUIPMENT_LAND, 7});
    AttributeStore::Instance().WriteAttributesToStore({{"construction_speed", 10000}},
                                                      {AttributeSourceType::SOURCE_TYPE_EQUIPMENT_HERO, 8});
    BuildingStats stats;
    stats.buildTime = 101;
    EXPECT_EQ(BuildingStatsExtension::GetComputedBuildTime(stats, /*landId=*/7, /*buildingId=*/1), 50);
    EXPECT_EQ(BuildingStatsExtension::GetComputedBuildTime(stats, /*landId=*/8, /*buildingId=*/1), 101);
}

TEST_F(CityTest, RulesAreShownByTheirRoom) {
    Receive(Room(2, 4));
    const LandStatePrerequisiteGroupFactory states;
    // For the name, 603 is split into state 600 and level 3. The display value is instead the
    // level that the land has now, which is 4.
    EXPECT_EQ(states.GetPrerequisiteName(*Leaf(2, 603)), "Lv 3 Kitchen");
    EXPECT_EQ(states.GetPrerequisiteDisplayValue(*Leaf(2, 603)), 4);
    EXPECT_EQ(states.GetPrerequisiteAssetName(*Leaf(2, 603)), "Rooms/Kitchen");
    EXPECT_EQ(states.GetPrerequisiteAssetName(*Leaf(2, 500)), "");
    EXPECT_EQ(states.GetPrerequisiteName(*Leaf(2, 500)), "Kitchen") << "a land that is explored has no level yet";
    EXPECT_EQ(states.GetPrerequisiteName(*Leaf(2, {})), "");
    // A land that isn't in the store reads as 100, yet a rule that asks for just 100 is not met.
    // The value alone doesn't decide.
    EXPECT_EQ(states.GetPrerequisiteValue(*Leaf(9, 603)), 100);
    EXPECT_FALSE(IsMet("land_states", 9, 100));
    EXPECT_EQ(InProgressBuildingLevelOnLandPrerequisiteGroupFactory().GetPrerequisiteName(*Leaf(9, 2)),
              "Lv 2  or Construction");
    EXPECT_EQ(ConstructionPrerequisiteGroupFactory().GetPrerequisiteName(*Leaf(9, 2)),
              "Upgrading Unknown Room to lv 2 ");
    EXPECT_TRUE(ConstructionPrerequisiteGroupFactory().GetPrerequisiteNotMetActionParams(*Leaf(2, 5)));
}

TEST_F(CityTest, CollectionsTravelAsJsonText) {
    // Lists and maps go out as JSON text within one field. Integer keys become strings on the way,
    // so 7 with 30 is sent as {"7":30}.
    CityAPI::AttackLandPve(4, {1, 2}, {{7, 30}}, {}, {}, false);
    ExpectCall("game/city/attack_land_pve", {{"land_id", 4}, {"heroes", "[1,2]"}, {"troops", R"({"7":30})"}});
    CityAPI::PollLand(4, {{1, 9}}, {}, {}, true);
    ExpectCall("game/city/poll_land/", {{"land_id", 4}, {"notices_last_id_map", R"({"1":9})"}});
}

TEST_F(CityTest, AnExplorationIsTimedUntilItIsBoughtOut) {
    Receive(R"({"user_lands": {"12": {"land_id": 12, "state": 300}, "5": {"land_id": 5, "state": 300}}})");
    EXPECT_EQ(CityService::GetExplorableLandId(), 5);

    const DictionaryRef exploration{{"land_id", 5}, {"start_date", Now()}, {"completion_date", Now() + 600}};
    CityAPI::StartLandExploration(5, /*usePoints=*/false, {}, {}, /*retry=*/true);
    ExpectCall("game/city/start_land_exploration/", {{"land_id", 5}, {"use_points", false}})
        .Answer(ToJson(DictionaryRef{{"explorations", DictionaryRef{{"5", exploration}}}}));
    const auto tracker = TimerTrackingController::Instance().GetTracker(TimerType::EXPLORATION, 5);
    EXPECT_EQ(tracker->GetDuration(), 600);
    EXPECT_EQ(tracker->GetFireResultId(), 5);

    // One answer removes the exploration and moves land 5 from 300 to 500. The timer is cleaned
    // without having run out, and land 12 is offered next.
    CityAPI::SpeedupLandExploration(5, {}, {}, true);
    ExpectCall("game/city/speedup_land_exploration/", {{"land_id", 5}})
        .Answer(R"({"explorations": {"5": null}, "user_lands": {"5": {"land_id": 5, "state": 500}}})");
    EXPECT_EQ(tracker->State(), TimerState::STATE_CLEANED);
    EXPECT_EQ(CityService::GetExplorableLandId(), 12);
}

} // namespace
} // namespace Pellory
