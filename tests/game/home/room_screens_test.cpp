/*
 * Runs the screens of the home, such as upgrade popups, room overlays and the room picker, against
 * scripted server answers. RoomScreensTest sets up one small home; the tests then change it
 * through Receive, act as the player or through a populator's callbacks, and check the populator's
 * data, the visible text or the calls to the server. A call stays open until a test takes it and
 * answers or refuses it, which lets a test look at the time in between. An empty UntakenCalls
 * shows that nothing else was sent.
 */
#include "engine/assets/assets.h"
#include "engine/particles/particle_system.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/records/other_user.h"
#include "game/core/stores/observer_store.h"
#include "game/equipment/model/equipment_preview_datum.h"
#include "game/home/model/home_site.h"
#include "game/home/model/home_store_adapter.h"
#include "game/home/ui/land_selection_popup_populator.h"
#include "game/home/ui/main_room_populator.h"
#include "game/home/ui/razeze_room_populator.h"
#include "game/home/ui/ui_home_service.h"
#include "runtime/text.h"
#include "tests/game/harness/answers.h"
#include "tests/journeys/journey_fixture.h"

#include <set>

namespace Pellory {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const char* startPath = "game/city/start_building_construction/";

/// The home has a living room, a kitchen, a study that must still be renovated, and two bedrooms, one of them empty.
class RoomScreensTest : public JourneyTest {
protected:
    void SetUp() override {
        WriteData("views/test/main_room.xml", R"(<Node>
            <FurnitureSlotSettings><slotConfigs><Config slotId="living_room_seat"/></slotConfigs></FurnitureSlotSettings>
            <MainRoomPopulator roomId="1" tapToCollectResourceType="RES1"/></Node>)");
        WriteData("views/test/bedroom.xml", R"(<Node>
            <FurnitureSlotSettings><slotConfigs><Config slotId="furniture_west"/></slotConfigs></FurnitureSlotSettings>
            <RazezeRoomPopulator/></Node>)");
        JourneyTest::SetUp();
        ReceiveGameState(R"({
            "user_requirements": {"900": {"requirement_id": 900, "level": 1}},
            "user_heroes": {"1": {"hero_type": 1, "active": true, "hero_tier": 1, "hero_rank": 1, "level": 1, "post_id": 11}},
            "user_equipment_instances": {"1": {"instance_id": 1, "equipment_id": 1001, "a_progression": 1, "b_progression": 1,
                "c_progression": 1, "active": true, "attached_entity_type": 2, "attached_entity_id": 1,
                "attached_slot_id": "living_room_seat"}}})");
        // Level 0 marks the study as not yet renovated. The hero above has post 11, which leaves
        // bedroom 12 as the empty one.
        for (const auto& [land, level] : {std::pair{1, 1}, {2, 1}, {3, 0}, {11, 1}, {12, 1}})
            Receive(Answers::Land(land, level));
        SetCoins(2000);
    }

    void SetCoins(int amount, float rate = 0) {
        // Doubled braces come out of Format as single ones. Production starts at the current time,
        // so each call also restarts it, with a cap of 20.
        Receive(Format(R"({{"resources": {{"1": {{"resource_type": 1, "amount": {0}, "rate": {1}, "production_cap": 20,
                       "production_start_time": {2}}}}}}})",
                       amount, rate, Now()));
    }
    // The target level is 2 whatever level the land has. With 0 seconds, the construction is due
    // at once and waits to be completed.
    void Construct(int land, int seconds) {
        Receive(Format(
            R"({{"constructions": {{"{0}": {{"land_id": {0}, "level_regen_unit_id": {0}, "level": 2, "start_date": {1},
                       "completion_date": {2}}}}}}})",
            land, Now(), Now() + seconds));
    }

    Handle<AbstractWidgetPopulator> OpenUpgrade(int land) {
        return Present(PelloryViewConstants::Instance().viewRoomUpgradePopup, {land})
            ->GetComponent<AbstractWidgetPopulator>();
    }
    Handle<MainRoomPopulator> LivingRoom(const Ref<HomeStoreAdapter>& adapter) {
        const auto room = Assets::Instantiate("Test/MainRoom")->GetComponent<MainRoomPopulator>();
        room->SetHomeStoreAdapter(adapter);
        RunFrames(2);
        return room;
    }
    static Value Shown(const Handle<AbstractWidgetPopulator>& populator, std::string_view key) {
        return populator->GetData().Get(key);
    }
    static Value Seat(const Handle<AbstractWidgetPopulator>& room, std::string_view key) {
        return Shown(room, "furniture_slots").AsDictionary().Get("living_room_seat").AsDictionary().Get(key);
    }
};

TEST_F(RoomScreensTest, ABlockedUpgradeExplainsItsFirstReasonAndSendsNothing) {
    // Tapping a blocked button still brings up an explanation, so this returns the texts seen
    // after the tap. It closes all views at the end, so the next case opens a fresh popup for the
    // changed state.
    const auto explanation = [&](int land) {
        EXPECT_EQ(Shown(OpenUpgrade(land), "upgrade_button_actionable"), false);
        player.Tap("Start");
        const std::vector<std::string> texts = player.ShownTexts();
        CloseAllViews();
        return texts;
    };
    SetCoins(50);
    EXPECT_THAT(explanation(1), Contains(HasSubstr("Not Enough")));
    EXPECT_THAT(explanation(3), Contains("Locked"));
    // From level 4 the living room goes on to level 5, which brings in a story condition as well
    // as materials. Once the answer below has met the story condition, the missing polish is what
    // remains to be shown.
    Receive(Answers::Land(1, 4));
    Receive(Answers::Land(4, 1));
    EXPECT_THAT(explanation(1), Contains(testing::ContainsRegex("Lv 5 Living Room.*Over the Fence")))
        << "the story comes first";
    Receive(R"({"story_quests": {"results": {"8": {"quest_id": 8, "completed_count": 1}},
                                 "stage_results": {"904": {"stage_id": 904, "started_count": 1}}}})");
    EXPECT_THAT(explanation(1), testing::IsSupersetOf({"Not Enough Furniture Polish", "Needed", "2"}));
    Receive(Answers::Land(1, 1));
    // One construction occupies the builder. The second one, further down, changes the explanation
    // from the busy builder to the maximum number of rooms.
    Construct(2, 60);
    EXPECT_THAT(explanation(3), Contains(HasSubstr("free up your builder")));
    Construct(11, 30);
    EXPECT_THAT(explanation(3), Contains(HasSubstr("maximum number of rooms")));
    Receive(Answers::Land(1, 8));
    EXPECT_THAT(explanation(1), testing::IsSupersetOf({"Lv 8 (MAX)", "Max"}));
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(RoomScreensTest, TheUpgradeFollowsTheBuilderAndSurvivesRefusalAndLoss) {
    Construct(2, 60);
    const auto popup = OpenUpgrade(1);
    player.Tap("Start");
    // The construction vanishes while its explanation is open, so "Go there" no longer has work to
    // lead to. The player has to end up back at the living room, now with a button that works.
    Receive(R"({"constructions": {"2": null}})");
    player.Tap("Go there");
    EXPECT_TRUE(player.Sees("Upgrade Living Room"));
    EXPECT_EQ(Shown(popup, "upgrade_button_actionable"), true);

    player.Tap("Start");
    ExpectCall(startPath, {{"land_id", 1}, {"building_id", 1}, {"building_level", 2}, {"use_points", true}})
        .Refuse("Not today");
    player.WaitFor("Not today");
    player.Tap("Okay");

    // The land disappears under the open popup. A tap must then send nothing, and a popup opened
    // afterwards has no start button.
    Receive(R"({"user_lands": {"1": null}})");
    player.Tap("Start");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    CloseAllViews();
    OpenUpgrade(1);
    EXPECT_FALSE(player.Sees("Start"));
    log.TakeErrors(); // Nothing is known about the room, so most widget data is missing.
    CloseAllViews();

    Construct(2, 1);
    OpenUpgrade(2);
    player.WaitFor("Complete");
    player.Tap("Complete");
    // The popup closes before the answer arrives. The three seconds afterwards let anything the
    // answer sets off run its course without a popup to act on.
    CloseAllViews();
    TakeCall("game/city/complete_building_construction/").Answer(R"({"constructions": {"2": null}})");
    RunSeconds(3);
}

TEST_F(RoomScreensTest, TheUpgradeHasACellForAConditionOfEveryGroup) {
    const auto groups = Split(
        "requirements land_states inprogress_building_level construction items_owned user_resources clan_ranks "
        "ally_count hero_levels hero_ranks hero_tiers hero_shards hero_post assigned_hero_health competitions_active "
        "competitions_progression_active max_equipment_progression_a max_equipment_progression_b "
        "max_equipment_progression_a_for_slot max_equipment_progression_b_for_slot "
        "max_equipped_equipment_progression_a_for_slot max_equipped_equipment_progression_b_for_slot "
        "story_quests_started story_quests_completed story_quests_failed story_quest_ages story_quest_choices "
        "story_quest_stages_started story_quest_stages_completed story_quest_stages_failed user_attribute_groups "
        "entity_action_records user_split_tests",
        " ");
    std::string rules;
    // Each group becomes one rule, with a comma before all but the first. The rules go through
    // Format and need doubled braces; the text around them below does not, so its six closing
    // braces are plain ones.
    for (const auto& group : groups)
        rules += Format(R"({0}"{1}": {{"ge": ["1", 2]}})", rules.empty() ? "" : ", ", group);
    ReceiveTables(R"({"requirements": {"801": {"id": 801, "type": 3, "levels": {"2": {"prerequisites": {)" + rules +
                  "}}}}}}");

    // A set counts each identifier once, so two groups that share a cell, or a group without one,
    // would make it smaller than the list of groups.
    std::set<std::string> identifiers;
    for (const Value& cell : Shown(OpenUpgrade(1), "upgrade_detail").AsList()) {
        if (cell.Get("prerequisite_name").IsText())
            identifiers.insert(cell.Get("cell_identifier").As<std::string>());
    }
    EXPECT_EQ(identifiers.size(), groups.size());
    // Expects no other errors than these. If a cell had no template, the grid would log another error.
    EXPECT_THAT(log.TakeErrors(), testing::Each(HasSubstr("construction from PrerequisiteSet")));
}

TEST_F(RoomScreensTest, AHeroWhoIsOutCanBeCalledHome) {
    // The raw string needs the json delimiter because a key ends in )" and would otherwise end the
    // string. The march id 9000000000 does not fit into 32 bits, and the hero refers to the march
    // by the same type and id.
    Receive(
        R"json({"world_state": {"marches": {"(220, 9000000000)": {"object_type": 220, "object_id": 9000000000, "owner_user_id": 1,
            "destination_x": 3, "destination_y": 4, "speed": 1}}},
        "user_heroes": {"1": {"hero_type": 1, "active": true, "hero_tier": 1, "hero_rank": 1, "level": 1, "post_id": 11,
            "location_type": 220, "location_id": 9000000000, "row_version": 2}}})json");
    Present({"Home/RazezeRoomOverlay", "room"}, {1});
    player.Tap("Call Home");
    TakeCall("game/world/recall_user_march").Refuse("Too far away");
    player.WaitFor("Too far away");

    // The refusal must leave the button usable. The accepted recall gives the march a new
    // destination and a higher row_version, and the button goes away although the march still
    // exists.
    player.Tap("Call Home");
    TakeCall("game/world/recall_user_march")
        .Answer(R"json({"world_state": {"marches": {"(220, 9000000000)": {"object_type": 220, "object_id": 9000000000,
            "owner_user_id": 1, "destination_site_object_type": 100, "destination_site_object_id": 1, "speed": 1,
            "row_version": 2}}}})json");
    player.Settle();
    EXPECT_FALSE(player.Sees("Call Home")) << "they are on their way";
}

TEST_F(RoomScreensTest, OnlyWorkThatExistsAndCanBePaidForIsSent) {
    ReceiveConfig(R"({"pricing": {"time_point_prices": [{"seconds": 0, "points": 7}]}})");
    UIHomeService::UpgradeBuildingOnLand(99);
    UIHomeService::ConstructionSpeedup(1);
    UIHomeService::CompleteConstruction(1);
    UIHomeService::RequestHelpForConstruction(1);
    Receive(Format(R"({{"user_lands": {{"5": {{"land_id": 5, "state": 500}}}},
                      "explorations": {{"6": {{"land_id": 6, "start_date": {0}, "completion_date": {1}}}}}}})",
                   Now(), Now() + 600));
    const auto exploration = TimerTrackingController::Instance().GetTracker(TimerType::EXPLORATION, 6);
    // The first attempt comes before the points do and sends nothing. The same tracker works once
    // the account holds 1000 points, so the balance alone makes the difference.
    UIHomeService::SpeedupLandExploration(*exploration);
    EXPECT_THAT(UntakenCalls(), IsEmpty());

    Receive(R"({"bank_account": {"points": 1000, "version": 2}})");
    UIHomeService::SpeedupLandExploration(*exploration);
    ExpectCall("game/city/speedup_land_exploration/", {{"land_id", 6}}).Answer();
    // Land 5 has a state but no building, which the call expresses as building_id -1 and, counting
    // from 0, level 1.
    UIHomeService::UpgradeBuildingOnLand(5);
    ExpectCall(startPath, {{"land_id", 5}, {"building_id", -1}, {"building_level", 1}, {"use_points", true}}).Answer();
}

TEST_F(RoomScreensTest, ASecondTapDoesNotEndAConstructionTwice) {
    const auto room = LivingRoom(New<HomeStoreOwnerAdapter>());
    Construct(1, 0);
    const auto complete = room->GetCallback("on_complete");
    // The first call is still unanswered when the second tap and the speedup come, so both must be
    // dropped. The refusal ends that wait, and a later tap sends a new call.
    complete({});
    complete({});
    UIHomeService::ConstructionSpeedup(1);
    TakeCall("game/city/complete_building_construction/").Refuse("The paint is still wet");
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    complete({});
    TakeCall("game/city/complete_building_construction/").Refuse("The paint is still wet");
}

TEST_F(RoomScreensTest, OnlyWhatIsCompletedInTheRoomIsCelebratedThere) {
    ReceiveTables(R"({"buildings": {"1": {"id": 1, "type": 100, "stats": {"1": {}, "2": {}}}}})");
    const auto room = LivingRoom(New<HomeStoreOwnerAdapter>());
    int celebrations = 0;
    room->OnUpgradeCompleted.Add([&] { ++celebrations; });
    Receive(Answers::Land(1, 2));
    EXPECT_EQ(celebrations, 0) << "another screen has completed it";
    Construct(1, 0);
    // The land is at level 2 already and the answer brings no new level, so the celebration has to
    // come from completing the work through this room's own callback.
    room->GetCallback("on_complete")({});
    TakeCall("game/city/complete_building_construction/").Answer(R"({"constructions": {"1": null}})");
    EXPECT_EQ(celebrations, 1);
}

TEST_F(RoomScreensTest, AViewCelebratesANewLevelOfItsRoom) {
    int level = 1;
    for (const char* address : {"Home/MainRoomOverlay", "Home/RoomUpgradePopup"}) {
        const auto view = Present({address, "default"}, {1})->GetComponent<AbstractWidgetPopulator>();
        const auto isCelebrating = [&] {
            RunFrames(2);
            return std::ranges::any_of(view->Node().GetComponentsInChildren<ParticleSystem>(),
                                       [](const auto& particles) { return particles->ParticleCount() > 0; });
        };
        Construct(1, 0);
        EXPECT_FALSE(isCelebrating());
        // The level keeps rising over both views, to 2 and then to 3, because a repeated level
        // would be no change for the second view.
        Receive(Answers::Land(1, ++level));
        EXPECT_TRUE(isCelebrating());
        CloseAllViews();
    }
}

TEST_F(RoomScreensTest, AnUpgradesPageStaysThroughTheWorkAndBeyond) {
    const auto popup = OpenUpgrade(1);
    const auto hasCosts = [&] {
        return std::ranges::any_of(Shown(popup, "upgrade_detail").AsList(), [](const Value& cell) {
            return cell.Get("cell_identifier") == Value("upgrade_requirement_item");
        });
    };
    EXPECT_TRUE(hasCosts());
    Construct(1, 60);
    EXPECT_TRUE(hasCosts());
    Receive(R"({"constructions": {"1": null}})");
    Receive(Answers::Land(1, 2));
    player.Settle();
    EXPECT_TRUE(player.CanTap("Start") && player.Sees("Lv 3"));
}

TEST_F(RoomScreensTest, TheOverlayFollowsAConstructionAndLocksWhatIsToCome) {
    const auto overlay = Present({"Home/HealingRoomOverlay", "default"}, {1})->GetComponent<AbstractWidgetPopulator>();
    EXPECT_EQ(Shown(overlay, "is_upgradeable"), true);
    EXPECT_EQ(Shown(overlay, "is_research_unfolded"), false);
    Construct(1, 60);
    EXPECT_EQ(Shown(overlay, "is_upgradeable"), false);
    // The construction on land 1 is still on record here, so the flag comes back because of the
    // kitchen's new level and not because the work has ended.
    Receive(Answers::Land(2, 2));
    EXPECT_EQ(Shown(overlay, "is_upgradeable"), true) << "a prerequisite has changed";
    EXPECT_TRUE(player.CanTap("Upgrade"));
    player.Tap("Research");
    EXPECT_FALSE(player.SeesView("Research/ResearchListDialog"));
    player.SaveScreenshot("room_locked_feature");
    player.PressBack();

    player.Tap("Speed Up");
    TakeCall("game/city/speedup_building_construction/").Answer(R"({"constructions": {"1": null}})");
    Receive(Answers::Land(1, 2));
    Receive(Answers::Requirement(912));
    EXPECT_EQ(Shown(overlay, "is_research_unfolded"), true);
}

TEST_F(RoomScreensTest, AMainRoomFollowsItsProductionItsTimerAndAPreviewedPiece) {
    ReceiveConfig(R"({"resource_minimum_collection_threshold": 15})");
    const auto room = LivingRoom(New<HomeStoreOwnerAdapter>());
    // With 2 coins per second, 7.2 seconds give 14.4, just short of the threshold of 15. After 8.7
    // seconds there are 17.4, enough to collect but below the cap of 20, and 11.7 seconds would
    // give 23.4, so the room is full.
    SetCoins(0, 2);
    RunSeconds(7.2);
    EXPECT_EQ(Shown(room, "is_collectable"), false);
    RunSeconds(1.5);
    EXPECT_EQ(Shown(room, "is_collectable"), true);
    EXPECT_EQ(Shown(room, "is_full"), false);
    RunSeconds(3);
    EXPECT_EQ(Shown(room, "is_full"), true);

    std::string events;
    room->OnConstructionTimerStarted.Add([&] { events += "started "; });
    room->OnConstructionTimerCompleted.Add([&] { events += "completed"; });
    Construct(1, 60);
    // The second construction replaces the first with a shorter time. It counts as the same timer,
    // so "started" is heard once, and the end comes after the new 2 seconds.
    Construct(1, 2);
    RunSeconds(3);
    EXPECT_EQ(events, "started completed");

    // The preview works on a copy, so the stored piece keeps progression 1. That is the level
    // shown again once the preview is cleared.
    const auto piece = New<UserEquipmentInstance>(*EquipmentStore::Instance().userEquipmentInstances.At(1));
    piece->aProgression = 2;
    ObserverStore::Instance().SetObservableData("furniture_preview_Land_1",
                                                New<EquipmentPreviewDatum>("living_room_seat", piece));
    EXPECT_EQ(Seat(room, "furniture_level_text"), 2);
    ObserverStore::Instance().ClearObservableData("furniture_preview_Land_1");
    EXPECT_EQ(Seat(room, "furniture_level_text"), 1);
}

TEST_F(RoomScreensTest, AVisitedRoomShowsNothingOfThePlayersOwn) {
    const auto host = FromJson<Ref<OtherUser>>(R"({"user": {"user_id": 9}})");
    // The player's own land 1 is now at level 0 and has a piece on this very seat. The visited
    // room must show neither, so the seat appears unlocked and empty.
    Receive(Answers::Land(1, 0));
    const auto room = LivingRoom(New<HomeStoreNeighbourAdapter>(New<HomeSite>(host)));
    EXPECT_EQ(Seat(room, "furniture_level_text"), "+");
    EXPECT_EQ(Seat(room, "is_slot_locked"), false);

    Receive(R"({"user_equipment_instances": {"2": {"instance_id": 2, "equipment_id": 1001, "active": true}}})");
    const auto hasNewSeat = [] {
        return EquipmentStore::Instance().ExistsUnviewedEquipmentPreviewInSlot(EntityType::Land, "living_room_seat");
    };
    EXPECT_TRUE(hasNewSeat());
    std::string events;
    room->OnFurnitureSlotSelected.Add([&](const std::string& slotId, bool) { events += slotId; });
    room->OnFurnitureSlotHidden.Add([&] { events += " hidden"; });
    room->OnRoomFocus();
    room->GetCallback("open_furniture_slot")({"living_room_seat"});
    player.WaitForView("Equipment/FurnitureSlotPreviewPopup");
    CloseAllViews();
    EXPECT_EQ(events, "living_room_seat hidden");
    EXPECT_TRUE(hasNewSeat()) << "the player has only looked at somebody else's";
}

TEST_F(RoomScreensTest, BedroomsAndTheRoomPickerFollowAHeroWhoMoves) {
    const Handle<SceneNode> node = Assets::Instantiate("Test/Bedroom");
    const auto room = node->GetComponent<RazezeRoomPopulator>();
    // Populating is stopped before the index changes and started again afterwards, so one
    // populator can be pointed at each bedroom in turn. Index 0 is land 11 and index 1 is land 12;
    // index 2 is beyond the bedrooms and gives level 0.
    const auto show = [&](int index) {
        room->StopPopulating();
        room->Setup({index});
        room->StartPopulating();
        return std::pair(Shown(room, "has_razeze"), Shown(room, "room_level"));
    };
    EXPECT_EQ(show(0), std::pair(Value(true), Value(1)));
    EXPECT_EQ(show(2), std::pair(Value(false), Value(0)));
    // Index 1 is shown last, so the populator is on land 12 when the hero moves there below.
    EXPECT_EQ(show(1), std::pair(Value(false), Value(1)));

    std::vector<int> pickedLandIds;
    const auto onPick = [&](const Ref<UserLandState>& land) { pickedLandIds.push_back(land->landId); };
    // The picker opens before the hero moves. It must notice that bedroom 11 has become the empty
    // one, because the tap is expected to pick that land.
    Present({"Home/LandSelectionPopup", "modal"}, LandSelectionPopupPopulator::BuildArgs("Rooms", "Pick", onPick));
    Receive(
        R"({"user_heroes": {"1": {"hero_type": 1, "active": true, "hero_tier": 1, "hero_rank": 1, "level": 1, "post_id": 12,
                                      "row_version": 2}}})");
    EXPECT_EQ(Shown(room, "has_razeze"), true);
    EXPECT_EQ(Shown(room, "furniture_slots").AsDictionary().Count(), 1);
    player.Tap("Empty Room");
    EXPECT_EQ(pickedLandIds, std::vector{11});
    EXPECT_FALSE(player.SeesView("Home/LandSelectionPopup"));
}

} // namespace
} // namespace Pellory
