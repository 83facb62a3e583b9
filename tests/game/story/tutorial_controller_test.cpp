/*
 * A tutorial controller runs inside the test application while the tests play both the server and
 * the player. They send tables and game state, open views and let time pass. Then they look at the
 * calls the controller sends, the triggers it holds, the navigation target and the highlighting
 * circle. The controller does nothing until it is started, and most effects need a little running
 * time, which is why nearly every step is followed by a short wait. Calls stay unanswered until a
 * test answers or refuses them, so the order of answers is part of what is tested.
 */
#include "app/base_application.h"
#include "engine/assets/assets.h"
#include "engine/canvas/canvas.h"
#include "foundation/ui/rect_transform_extension.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/scenes/vignette_controller.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/story/model/conversations/conversation_store.h"
#include "game/story/ui/tutorial/tutorial_controller.h"
#include "net/remote_client.h"
#include "tests/game/harness/answers.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/widgets/widget_model.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::IsEmpty;

/// A tutorial of two stages. The first stage has a conversation, and then leads the player to a room and to its
/// upgrade.
constexpr const char* tutorials =
    R"({"tutorials": {"1": {"1": {"tutorial_track": 1, "tutorial_stage": 1, "active": false}},
                      "2": {"1": {"tutorial_track": 2, "tutorial_stage": 1, "active": false}},
                      "3": {"1": {"tutorial_track": 3, "tutorial_stage": 1, "active": false}},
                      "4": {"1": {"tutorial_track": 4, "tutorial_stage": 1, "active": false}},
                      "6": {"1": {"tutorial_track": 6, "tutorial_stage": 1, "active": false}},
                      "7": {"1": {"tutorial_track": 7, "tutorial_stage": 1, "active": false}},
                      "8": {"1": {"tutorial_track": 8, "tutorial_stage": 1, "active": false}}, "5": {
    "1": {"tutorial_track": 5, "tutorial_stage": 1, "active": true, "triggers": [{"trigger_type": 1}],
          "complete_prerequisites": {"inprogress_building_level": {"ge": ["1", 2]}},
          "hooks": [{"hook_type": 3100},
                    {"hook_type": 6001, "json_parameter": {"name": "room_upgrade"}, "start_sub_step": 1},
                    {"hook_type": 2002, "str_parameter": "upgrade", "start_sub_step": 2},
                    {"hook_type": 2002, "str_parameter": "sell", "start_sub_step": 3}],
          "sub_steps": [
              {"conversation": {"tutorial_track": 5, "tutorial_stage": 1, "tutorial_sub_step": 1, "stages": []}},
              {"triggers": [{"trigger_type": 1000, "str_parameter": "room"}]},
              {"triggers": [{"trigger_type": 1000, "str_parameter": "room"},
                            {"trigger_type": 3000, "int_parameter": 7}]}]},
    "2": {"tutorial_track": 5, "tutorial_stage": 2, "active": true,
          "complete_prerequisites": {"inprogress_building_level": {"ge": ["1", 3]}},
          "triggers": [{"trigger_type": 1000, "str_parameter": "room", "inverted": true}],
          "hooks": [{"hook_type": 3000, "int_parameter1": 8, "delay": 2}]}}}})";

// The first call reports that a stage has begun, the second that its completion prerequisites are
// met.
constexpr const char* startPath = "game/tutorial/on_tutorial_stage_starts/";
constexpr const char* completionPath = "game/tutorial/set_tutorial_stage/";

// Sets up a scene with one controller and offers shortcuts for the player's actions and for what
// the controller shows.
class TutorialControllerTest : public JourneyTest {
protected:
    // The view files are written before the base class sets up the application. Afterwards the
    // vignette is placed, since the circle is read from it, and the tables and an empty tutorial
    // state arrive before the controller does.
    void SetUp() override {
        WriteData("views/tutorial.xml", "<Node><TutorialController/></Node>");
        WriteData("views/room.xml", R"(<Dialog title="Room" uiTrigger="room" preview='{}'>
            <GenericWidgetPopulator/>
            <Button name="First" label="Upgrade" highlight="upgrade"/>
            <Button name="Second" label="Sell" highlightKey="name"/>
          </Dialog>)");
        JourneyTest::SetUp();
        Place("Core/Vignette");
        ReceiveTables(tutorials);
        ReceiveGameState(R"({"tutorial": {}})");
        controller = Place("Tutorial")->GetComponent<TutorialController>();
    }

    void Start() {
        controller->StartRunning();
        RunSeconds(0.1);
    }

    // Sends room 1 at the given level. The tutorial's prerequisites ask for the level of "1", so
    // this is how the tests complete a stage.
    void RaiseRoom(int level) {
        Receive(Answers::Land(1, level));
        RunSeconds(0.1);
    }

    // The trigger is read from JSON as a new object, so the lookup depends on triggers being
    // compared by their content.
    bool Has(std::string_view trigger) const {
        return controller->ActiveTriggers().Contains(FromJson<Ref<TutorialTrigger>>(trigger));
    }

    // Gives an empty string when there is no target, so that a test can compare without a null
    // check.
    static std::string Target() {
        const Ref<NavigationHint> target = NavigationController::Instance().NavigationTarget();
        return target ? target->name : "";
    }

    // Checks only that the header is present, not its value.
    static bool IsHeaderSent() {
        return BaseApplication::Instance().GetRemoteClient().CustomHeaders().Contains("Tutorial-Running");
    }

    /// Whether the highlighting circle is around this control.
    bool IsHighlighted(std::string_view name) {
        // The circle needs time to reach its control, so measuring at once could catch it on the
        // way.
        RunSeconds(0.7);
        const RectTransform& control = *RectTransform::Of(player.Find(name));
        // The control's rectangle is converted to the root canvas, so that its centre can be
        // compared with that of the circle. A distance below 1 counts as the same place.
        const Vector2 place =
            RectTransformExtension::GetCanvasModelRect(control, control.GetComponentInParent<Canvas>()->RootCanvas())
                .Center();
        const Vector2 circle = VignetteController::Instance().CurrentHighlightRect().Center();
        return (circle - place).Magnitude() < 1;
    }

    static Handle<SceneNode> Place(const std::string& address) { return Assets::Instantiate(address); }

    Handle<TutorialController> controller;
};

TEST_F(TutorialControllerTest, AStageLeadsThroughItsSubStepsAndTheNextFollowsAtOnce) {
    Start();
    ExpectCall(startPath, {{"tutorial_track", 5}, {"tutorial_stage", 1}}).Answer();
    EXPECT_TRUE(IsHeaderSent());
    EXPECT_EQ(Target(), "") << "not before the conversation is over";
    // Finishing the conversation ends the first sub-step. The hook for "room_upgrade" starts at
    // sub-step 1 and so takes effect only now.
    ConversationStore::Instance().conversationsByPriority[0]->PostComplete(nullptr);
    RunSeconds(0.1);
    EXPECT_EQ(Target(), "room_upgrade");

    // While rewards are shown, the tutorial doesn't lead the player anywhere.
    TutorialController::SetIsRewardDisplayOpen(true);
    RunSeconds(0.1);
    EXPECT_FALSE(IsHeaderSent());
    EXPECT_EQ(Target(), "");
    TutorialController::SetIsRewardDisplayOpen(false);
    RunSeconds(0.1);
    EXPECT_TRUE(IsHeaderSent());
    EXPECT_EQ(Target(), "room_upgrade");

    // Level 2 meets the prerequisites of stage 1. Stage 2 is reported as started without waiting
    // for an answer to the completion of stage 1, but it does not bring back the header or a
    // target.
    RaiseRoom(2);
    EXPECT_FALSE(IsHeaderSent());
    EXPECT_EQ(Target(), "");
    ExpectCall(startPath, {{"tutorial_track", 5}, {"tutorial_stage", 2}});
    SentCall completion = ExpectCall(completionPath, {{"tutorial_track", 5}, {"tutorial_stage", 1}});
    // The hook of stage 2 has a delay of 2 seconds. So far 0.1 + 1.5 = 1.6 have passed, so its
    // trigger must not be there yet.
    RunSeconds(1.5);
    EXPECT_FALSE(Has(R"({"trigger_type": 3000, "int_parameter": 8})"));
    // A forced check in the middle must not restart the delay. Another 0.6 seconds make 2.2 in
    // all, which is enough only if counting went on from the beginning.
    controller->TryCheck(true);
    RunSeconds(0.6);
    EXPECT_TRUE(Has(R"({"trigger_type": 3000, "int_parameter": 8})")) << "whatever is checked in between";

    // The first completion is answered before the room rises again, because the next one is held
    // back while a report is still open.
    completion.Answer(R"({"tutorial": {"5": {"1": {"completion_date": 1}}}})");
    RaiseRoom(3);
    ExpectCall(completionPath, {{"tutorial_track", 5}, {"tutorial_stage", 2}})
        .Answer(R"({"tutorial": {"5": {"2": {"completion_date": 1}}}})");
    RunSeconds(0.1);
    // No active stage is left, so the controller stops by itself and drops its triggers.
    EXPECT_FALSE(controller->IsRunning());
    EXPECT_TRUE(controller->ActiveTriggers().IsEmpty());
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(TutorialControllerTest, AQuestIsStartedOnceHoweverOftenTheTutorialPauses) {
    // Replaces stage 1 by one whose only hook starts quest 900.
    ReceiveTables(
        R"({"story_quests": {"900": {"quest_id": 900, "active": true, "entity_type": "USER"}}, "tutorials": {"5": {
        "1": {"tutorial_track": 5, "tutorial_stage": 1, "active": true,
              "complete_prerequisites": {"inprogress_building_level": {"ge": ["1", 2]}},
              "hooks": [{"hook_type": 3003, "int_parameter": 900}]}}}})");
    Start();
    // Opens and closes the reward display with time for the controller to react to each, which
    // makes one full pause.
    const auto showRewards = [&] {
        for (const bool isOpen : {true, false}) {
            TutorialController::SetIsRewardDisplayOpen(isOpen);
            RunSeconds(0.1);
        }
    };
    SentCall start = TakeCall("game/quests/start_story_quest/");
    // The first pause falls while the start of the quest is unanswered, the second after the
    // answer has brought its start date. Neither may send the request again.
    showRewards();
    start.Answer(R"({"story_quests": {"results": {"900": {"quest_id": 900, "last_started_date": 1}}}})");
    showRewards();
    TakeCall(startPath);
    // The quest start and the stage start have both been taken, so any repeated call would be left
    // over here.
    EXPECT_THAT(UntakenCalls(), IsEmpty());
}

TEST_F(TutorialControllerTest, CompletedStagesAreReportedOneAtATimeUnlessOneFails) {
    ReceiveTables(R"({"tutorials": {
        "5": {"1": {"tutorial_track": 5, "tutorial_stage": 1, "active": false}},
        "6": {"1": {"tutorial_track": 6, "tutorial_stage": 1, "active": true,
                    "start_prerequisites": {"inprogress_building_level": {"lt": ["1", 2]}},
                    "complete_prerequisites": {"inprogress_building_level": {"ge": ["1", 2]}}}},
        "7": {"1": {"tutorial_track": 7, "tutorial_stage": 1, "active": true,
                    "complete_prerequisites": {"inprogress_building_level": {"ge": ["1", 2]}}}}}})");
    Start();
    // Tracks 6 and 7 are both active, but only one start is reported. A second would turn up in
    // the check for untaken calls below.
    TakeCall(startPath);
    // Level 2 completes both tracks at once. Track 6 no longer meets its start prerequisite, which
    // wants a level below 2, but its completion must be reported all the same.
    RaiseRoom(2);
    SentCall first = ExpectCall(completionPath, {{"tutorial_track", 6}, {"tutorial_stage", 1}});
    // Another check while the first report is open must send neither a repetition nor the report
    // for track 7.
    controller->TryCheck();
    RunSeconds(0.1);
    EXPECT_THAT(UntakenCalls(), IsEmpty());
    first.Refuse("Not now");
    // After the refusal, a wait of a little over a second is enough for both reports to go out.
    RunSeconds(1.1);
    std::vector<std::string> tracks;
    // Both calls are taken without answering either, so the two must be open at the same time.
    // Their order doesn't matter.
    for (int call = 0; call < 2; ++call)
        tracks.push_back(TakeCall(completionPath).Field("tutorial_track").value_or(""));
    EXPECT_THAT(tracks, testing::UnorderedElementsAre("6", "7")) << "the other does not wait for it";
}

TEST_F(TutorialControllerTest, TheCircleSurroundsAControlThatIsShown) {
    Start();
    ConversationStore::Instance().conversationsByPriority[0]->PostComplete(nullptr);
    // The open room provides the trigger that the second sub-step waits for. That leads to
    // sub-step 2, where the hook for "upgrade" starts.
    const SceneNode& room = Present({"Room", "dialog"})->Node();
    EXPECT_TRUE(Has(R"({"trigger_type": 1000, "str_parameter": "room"})"));
    EXPECT_TRUE(IsHighlighted("First"));

    // The next two lines make the tutorial highlight the second button, too. But the circle must stay around the first
    // button until that button is hidden.
    controller->AddTrigger(New<IntTutorialTrigger>(TutorialTriggerType::TUTORIAL_CHECKPOINT_TRIGGER, 7));
    // The second button takes its highlight name from the "name" entry of the view's data, so this
    // makes it match the "sell" hook.
    room.GetComponent<WidgetModel>()->UpdateData({{"name", "sell"}});
    EXPECT_TRUE(IsHighlighted("First"));
    // Hiding the first button frees the circle, which may now move on to the other control that is
    // wanted.
    player.Find("First").SetActive(false);
    EXPECT_TRUE(IsHighlighted("Second"));

    ViewManager::Instance().DismissAllViews();
    player.Settle();
    EXPECT_FALSE(Has(R"({"trigger_type": 1000, "str_parameter": "room"})"));
}

TEST_F(TutorialControllerTest, ViewsTellWhatTheyAreAbout) {
    // The room must be known before its popup is presented, since the popup is opened for room 1.
    Receive(Answers::Land(1));
    Start();
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    Present(views.viewRoomUpgradePopup, {1});
    // The trigger consists of a name for the view and the id it was opened with, so a tutorial can
    // wait for one particular room.
    EXPECT_TRUE(Has(R"({"trigger_type": 1000, "str_parameter": "RoomUpgrade-1"})"));
    Present(views.viewResearchTierupPopup, {301});
    EXPECT_TRUE(Has(R"({"trigger_type": 1000, "str_parameter": "ResearchTierup-301"})"));
    // The reward's type and id become part of the trigger, but the amount of 5 does not.
    UIInventoryService::PresentContextualInventoryViewForReward(RewardType::RESOURCE, 1, 5);
    player.WaitForView("Inventory/ContextualInventoryPopup");
    EXPECT_TRUE(Has(R"({"trigger_type": 1000, "str_parameter": "ContextualInventory-RESOURCE-1"})"));
    CloseAllViews();
    EXPECT_FALSE(Has(R"({"trigger_type": 1000, "str_parameter": "ResearchTierup-301"})"));
}

TEST_F(TutorialControllerTest, TheGameIsMirroredInTriggers) {
    Start();
    // Each case holds a trigger, the message that brings it and the message that takes it away. A
    // row can lose its trigger without being deleted: the hero gets a location, and the first
    // piece of equipment loses its slot. Only the last case removes the row with null. Changed
    // rows carry a higher row version than before.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {R"({"trigger_type": 2001, "int_parameter": 1})",
         R"({"user_heroes": {"1": {"hero_type": 1, "active": true, "post_id": 11, "row_version": 1}}})",
         R"({"user_heroes": {"1": {"hero_type": 1, "active": true, "post_id": 11, "location_type": 1,
                                   "location_id": 1, "row_version": 2}}})"},
        {R"({"trigger_type": 2003, "str_parameter": "living_room_seat"})",
         R"({"user_equipment_instances": {"9": {"instance_id": 9, "equipment_id": 1001, "a_progression": 1, "b_progression": 1, "c_progression": 1, "active": true, "row_version": 1,
             "attached_entity_type": 2, "attached_entity_id": 1, "attached_slot_id": "living_room_seat"}}})",
         R"({"user_equipment_instances": {"9": {"instance_id": 9, "equipment_id": 1001, "a_progression": 1, "b_progression": 1, "c_progression": 1, "active": true,
                                                "row_version": 2}}})"},
        {R"({"trigger_type": 2006, "str_parameter": "living_room_lamp"})",
         R"({"user_equipment_instances": {"8": {"instance_id": 8, "equipment_id": 1003, "a_progression": 1, "b_progression": 1, "c_progression": 1, "active": true,
                                                "row_version": 1}}})",
         R"({"user_equipment_instances": {"8": null}})"},
    };
    for (const auto& [trigger, come, go] : cases) {
        // Checking first that the trigger is absent shows that it comes from this message and not
        // from an earlier case.
        EXPECT_FALSE(Has(trigger)) << trigger;
        Receive(come);
        EXPECT_TRUE(Has(trigger)) << trigger;
        Receive(go);
        EXPECT_FALSE(Has(trigger)) << trigger;
    }
}

TEST_F(TutorialControllerTest, WhatWasPointedAtEndsInTimeThoughTheTablesHaveComeAnew) {
    // The hook points at "room" from the start and ends at sub-step 2. The first sub-step has no
    // triggers and passes at once, and opening the room completes the second.
    constexpr const char* tables =
        R"({"tutorials": {"5": {"1": {"tutorial_track": 5, "tutorial_stage": 1, "active": true,
        "complete_prerequisites": {"inprogress_building_level": {"ge": ["1", 2]}},
        "hooks": [{"hook_type": 6001, "json_parameter": {"name": "room"}, "end_sub_step": 2}],
        "sub_steps": [{}, {"triggers": [{"trigger_type": 1000, "str_parameter": "room"}]}]}}}})";
    ReceiveTables(tables);
    Start();
    // The same tables arrive again, so the stage and its hooks are now new objects with equal
    // content. The controller must still recognise the target set by the old ones, or it would
    // stay after the room is opened.
    ReceiveTables(tables);
    controller->TryCheck(true);
    RunSeconds(0.1);
    EXPECT_EQ(Target(), "room");
    Present({"Room", "dialog"});
    RunSeconds(0.1);
    EXPECT_EQ(Target(), "");
}

TEST_F(TutorialControllerTest, TheRewardsOfAWithdrawnContestAreForgotten) {
    Start();
    // The number in the trigger is the competition id, 1, and not the instance id, 12.
    const Ref<TutorialTrigger> completable =
        New<IntTutorialTrigger>(TutorialTriggerType::COMPETITION_COMPLETABLE_TRIGGER, 1);
    Receive(R"({"competition_instances": {"12": {"instance_id": 12, "competition_id": 1}},
                "competition_progresses": {"12": {"competition_instance_id": 12, "uncollected_levels": [1]}}})");
    EXPECT_TRUE(controller->ActiveTriggers().Contains(completable));
    // Only the instance is withdrawn, while its progress row with an uncollected level is not
    // mentioned. The trigger has to go nevertheless.
    Receive(R"({"competition_instances": {"12": null}})");
    EXPECT_FALSE(controller->ActiveTriggers().Contains(completable));
    // Lets the controller run on in this state, with progress received for an instance that is
    // gone.
    RunSeconds(0.1);
}

TEST_F(TutorialControllerTest, WhatComesAndGoesWhileItPausesIsKnownAfterwards) {
    const char* room = R"({"trigger_type": 1000, "str_parameter": "room"})";
    const char* work = R"({"trigger_type": 2000, "int_parameter1": 1, "int_parameter2": 2})";
    // The construction is received before the controller starts and lasts 100 seconds, so the
    // controller has to find it in the existing state instead of hearing of a change.
    Receive(Format(R"({{"constructions": {{"2": {{"land_id": 2, "level_regen_unit_id": 2, "level": 2,
                                                 "start_date": {0}, "completion_date": {1}}}}}}})",
                   Now(), Now() + 100));
    Start();
    EXPECT_TRUE(Has(work)) << "which was under way before";
    // During the pause one trigger should appear and another should vanish. Both are checked right
    // after it, with no running time between, so the controller must have caught up by then.
    TutorialController::SetIsRewardDisplayOpen(true);
    Present({"Room", "dialog"});
    Receive(R"({"constructions": {"2": null}})");
    TutorialController::SetIsRewardDisplayOpen(false);
    EXPECT_TRUE(Has(room));
    EXPECT_FALSE(Has(work));

    // The same view is opened a second time. Closing one of the two must leave the trigger in
    // place, so it depends on whether any such view is still open.
    Present({"Room", "modal"});
    player.PressBack();
    EXPECT_TRUE(Has(room)) << "since one of two is still open";
    player.PressBack();
    EXPECT_FALSE(Has(room));
}

TEST_F(TutorialControllerTest, AStageEndsWhenTheServerHasCompletedItByItself) {
    Start();
    EXPECT_TRUE(IsHeaderSent());
    // The room has not reached level 2, so the stage's own prerequisites are unmet. The completion
    // date from the server is enough to end it.
    Receive(R"({"tutorial": {"5": {"1": {"completion_date": 1}}}})");
    RunSeconds(0.1);
    EXPECT_FALSE(IsHeaderSent());
}

} // namespace
} // namespace Pellory
