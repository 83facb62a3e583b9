/*
 * Checks the life of a crisis quest: its expiry notification, the dialog that opens by itself, its
 * place in the tray and the collecting of its rewards. Each test receives run 5 of the quest, and
 * those about the dialog or the tray also finish its one task and then look at what the player can
 * see or tap.
 */
#include "engine/scene/scene_node.h"
#include "game/common/rewards/reward_service.h"
#include "game/core/notifications/notification_producer_helper.h"
#include "game/events/ui/crisis/crisis_quest_hud_populator.h"
#include "game/story/ui/quests/ui_story_quest_service.h"
#include "tests/game/story/story_quest_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using testing::HasSubstr;
using testing::IsSupersetOf;

/// The crisis quest has the id 901 and one task.
class CrisisTest : public WithInterface<StoryQuestScreenTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        ReceiveQuests(R"("901": {"quest_id": 901, "title": "Flood", "description": "Swim!", "ui_view": "CRISIS",
                                 "starting_stage_id": 911, "style": {"background_sprite": "Events/CrisisBanner"}})",
                      R"("911": {"stage_id": 911, "quest_id": 901, "stage_type": "TASK", "ui_view": "CRISIS",
                                 "tasks": [{"task_id": 1, "title": "Find a boat", "required": true, "amount": 1}]})");
    }

    // The amount 1 for task 1 in stage instance 5 equals what the task asks for, so it is done.
    void FinishTask() { ReceiveRows(R"("stage_instance_progressions": {"5": {"1": {"amount": 1}}})"); }
};

TEST_F(CrisisTest, ANotificationWarnsOfTheQuestsEndUnlessItIsNear) {
    const int id = NotificationProducerHelper::IdOf("CrisisQuestExpiring_5_1800");
    ReceiveRun(5, 901, 911, {}, {{"maximum_end_date", Now() + 10000}});
    const LocalNotification warning = notifications.Pending().At(id);
    EXPECT_EQ(warning.title, "Flood expires soon!");
    EXPECT_EQ(warning.body, "Swim!");
    // The warning is due 1800 seconds before the end, here 8200 from now. The tolerance covers the
    // clock moving on between two readings.
    EXPECT_NEAR(warning.deliveryTime.ToUnixSeconds(), Now() + 10000 - 1800, 2);
    // With 1000 seconds left the warning would have been due 800 seconds ago, so the pending one
    // has to go.
    ReceiveRun(5, 901, 911, {}, {{"maximum_end_date", Now() + 1000}});
    EXPECT_FALSE(notifications.Pending().Contains(id));

    // The warning is set up again so that its absence at the end is due to the run's removal.
    ReceiveRun(5, 901, 911, {}, {{"maximum_end_date", Now() + 10000}});
    EXPECT_TRUE(notifications.Pending().Contains(id));
    ReceiveRows(R"("instances": {"5": null})");
    EXPECT_FALSE(notifications.Pending().Contains(id));
}

TEST_F(CrisisTest, AQuestWhoseTasksAreDoneOpensWhenNothingBlocksIt) {
    constexpr const char* screen = "Events/CrisisQuestTaskStageDialog";
    const Ref<SceneNode> hud = SceneNode::Create("Crisis");
    hud->AddComponent<CrisisQuestHudPopulator>();
    RunFrames();
    RewardService::rewardRevealOngoing.SetVal(true);
    ReceiveRun(5, 901, 911);
    FinishTask();
    player.Settle();
    EXPECT_FALSE(player.SeesView(screen));
    // The HUD is switched off before the reveal ends, so the next check shows that an inactive HUD
    // blocks the dialog by itself.
    hud->SetActive(false);
    RewardService::rewardRevealOngoing.SetVal(false);
    player.Settle();
    EXPECT_FALSE(player.SeesView(screen));
    hud->SetActive(true);
    player.WaitForView(screen);
    player.PressBack();
    // A newer version of the same run must not reopen a dialog that the player has closed.
    ReceiveRun(5, 901, 911, {{"row_version", 2}});
    player.Settle();
    EXPECT_FALSE(player.SeesView(screen));
}

TEST_F(CrisisTest, AQuestDoesNotOpenAgainWhenThePlayerHasSeenItsEnd) {
    const Ref<SceneNode> hud = SceneNode::Create("Crisis");
    hud->AddComponent<CrisisQuestHudPopulator>();
    ReceiveRun(5, 901, 911);
    // The quest is on screen when its task is finished, so going back afterwards must not bring
    // the dialog up.
    UIStoryQuestService::PresentStoryQuest(Quest(901), Run(5));
    player.Settle();
    FinishTask();
    player.Settle();
    player.PressBack();
    player.Settle();
    EXPECT_FALSE(player.SeesView("Events/CrisisQuestTaskStageDialog"));
}

TEST_F(CrisisTest, AQuestStaysInTheTrayUntilThereAreRewardsToCollect) {
    Present({"Hud/BottomHud", "bottom_hud"});
    ReceiveRun(5, 901, 911);
    player.Settle();
    EXPECT_FALSE(player.Sees("Crisis Quest"));
    player.Tap("What's On");
    EXPECT_TRUE(player.CanTap("Crisis"));
    player.Tap("Close Events");
    FinishTask();
    player.WaitForView("Events/CrisisQuestTaskStageDialog");
    player.PressBack();
    player.Settle();
    EXPECT_TRUE(player.CanTap("Crisis Quest"));
}

TEST_F(CrisisTest, TheCrisisDialogClosesWhenTheRewardsAreCollected) {
    const ViewLayerPair view{"Events/CrisisQuestDialog", "dialog"};
    ReceiveRun(5, 901, 911);
    Present(view, ListRef{5});
    EXPECT_TRUE(player.Sees("Find a boat"));
    EXPECT_FALSE(player.Sees("Collect"));
    FinishTask();
    player.WaitFor("Collect");
    player.Tap("Collect");
    // The call is still unanswered here, so the button must already refuse a second tap.
    EXPECT_FALSE(player.CanTap("Collect"));
    TakeCall("game/quests/complete_story_quest_stage/").Answer(R"({"collected_rewards": []})");
    player.Settle();
    EXPECT_FALSE(player.SeesView(view.viewAddress));

    // Two ids are not valid arguments. The populator then looks for instance id -1, which gives
    // the second error.
    Present(view, ListRef{5, 6});
    EXPECT_THAT(log.TakeErrors(), IsSupersetOf({HasSubstr("CrisisQuestPopulator.RuntimeSetup: invalid arguments!"),
                                                HasSubstr("CrisisQuestPopulator: quest not found, instance id -1")}));
}

} // namespace
} // namespace Pellory
