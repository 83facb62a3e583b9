/*
 * Drives two quest flows through the visible interface, with the local server supplying progress.
 * The first test follows a story quest from its conversation through the stage dialog, a room
 * upgrade and the claim to the next conversation; the second collects two daily deeds and then a
 * tier. Each step relies on the screen that the previous one left open, so the order of taps
 * matters. Screenshots are saved along the way.
 */
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/story/model/conversations/conversation_store.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

constexpr const char* stageScreen = "Story/StoryQuestTaskStageDialog";

class QuestLaunch : public LaunchTest {
protected:
    /// Waits for the conversation that begins with this line, and taps through it until it ends or asks a question.
    void HearOut(std::string_view firstLine) {
        AwaitText(firstLine);
        // The store is checked again after each tap, so a conversation of any length is handled.
        // The loop ends when no story conversation is left in the store.
        while (!ConversationStore::Instance().storyQuestConversations.IsEmpty())
            player.Tap("Conversation");
        player.Settle();
    }
};

TEST_F(QuestLaunch, AStoryIsFollowedFromTheStripIntoItsTasksAndOnToTheNextConversation) {
    StartNewGame();
    player.WaitFor("Begin");
    player.SaveScreenshot("quests_strip");
    player.Tap("Fold Quests");
    EXPECT_FALSE(player.Sees("Begin"));
    // The same button folds and unfolds the strip. This second tap brings "Begin" back for the
    // next step.
    player.Tap("Fold Quests");
    player.Tap("Begin");
    HearOut("So this is it");

    EXPECT_FALSE(player.SeesView(stageScreen)) << "the first task speaks for itself";
    player.Tap("Quest Detail");
    player.WaitForView(stageScreen);
    player.SaveScreenshot("quests_stage");
    player.Tap("Raise the Living Room to level 2");
    player.Tap("Okay");
    player.Tap("All Rewards");
    player.WaitFor("Party Food");
    player.SaveScreenshot("quests_all_rewards");
    player.Tap("Close");
    player.Tap("Go");
    player.WaitForView("Home/RoomUpgradePopup");
    // Both messages are queued while the popup is open. The test later waits for the second one
    // during the next conversation, so neither the popup nor the claim may discard it.
    for (const char* message : {"The kettle is on.", "The tea is ready."})
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::StoryQuestStageReadyToComplete, message);
    // Meets the task "Raise the Living Room to level 2" on the server, without playing the upgrade
    // itself.
    server.SetLivingRoom(2);
    Play(1);
    player.PressBack();
    player.WaitFor("Claim");
    player.Tap("Claim");
    AwaitText("What shall we serve?");
    EXPECT_FALSE(player.SeesView(stageScreen));
    player.WaitFor("The tea is ready.");
    // A toast could appear late, so its absence is checked once a second for eight seconds rather
    // than once.
    for (int seconds = 0; seconds < 8; ++seconds) {
        EXPECT_FALSE(player.Sees("Room to Dance is ready to collect!")) << "it has been collected";
        Play(1);
    }
}

TEST_F(QuestLaunch, ADailyQuestStartsByItselfAndPaysTierByTier) {
    StartNewGame({.hasDailyQuests = true, .livingRoom = 2});
    for (int deed = 0; deed < 2; ++deed) {
        Skip(60);
        player.WaitFor("Collect");
        player.Tap("Collect");
    }
    player.SaveScreenshot("quests_strip_daily");
    player.Tap("All Quests");
    player.WaitFor("Daily");
    player.Tap("Daily");
    player.WaitFor("Today's Rewards");
    player.Tap("Tier");
    player.WaitForView("Common/RewardGridPopup");
    player.Tap("Okay");
    player.WaitFor("Collect Tier");
    player.SaveScreenshot("quests_daily_tier");
    player.Tap("Collect Tier");
    // Both conditions must hold in the same check. A repeated claim would raise the count to 2,
    // and the wait could then no longer succeed.
    Await(
        [&] { return CountRequests("game/quests/complete_story_quest_stage/") == 1 && !player.Sees("Collect Tier"); });
}

} // namespace
} // namespace Pellory
