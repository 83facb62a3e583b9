/*
 * Plays the streaming mini game from the story that offers it, and from the level editor of debug
 * builds. GoLive starts a run; StreamUntil then taps hints and items until a condition holds, and
 * Stream uses it to reach the result popup, won or lost depending on which items are tapped. The
 * tests combine these steps with leaving, losing, claiming and relaunching, and read rewards from
 * what the server has saved.
 */
#include "engine/scene/scene_node.h"
#include "game/core/audio/background_audio_controller.h"
#include "game/minigame/ui/streamer/collectable_item.h"
#include "game/minigame/ui/streamer/streamer_populator.h"
#include "game/story/model/conversations/conversation_store.h"
#include "platform/build_info.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

constexpr const char* game = "Minigame/StreamerGame";
constexpr const char* result = "Minigame/CompletePopup";

class MinigameLaunch : public LaunchTest {
protected:
    /// Starts a game in which the player has completed the first story. Then opens the tray "What's On", from which the
    /// mini game can be started.
    void StartStory() {
        StartNewGame({.hasDailyQuests = true, .livingRoom = 2});
        // The result is stored under the quest's id, here 1 with one completion. The change comes
        // after StartNewGame, since it needs a player to apply to.
        server.ChangePlayer(
            R"({"story_quests": {"results": {"1": {"quest_id": 1, "started_count": 1, "completed_count": 1,
                                                                  "failed_count": 0, "row_version": 0}}}})");
        player.Tap("What's On");
        Await([&] { return player.CanTap("Go Live"); });
    }

    /// Collects the reward of the mini game's story in the list of stories.
    void ClaimInStories() {
        while (!player.CanTap("Menu"))
            player.PressBack();
        player.Tap("Menu");
        player.Tap("Story");
        player.WaitFor("Mabel Goes Live");
        player.TapInCell("Mabel Goes Live", "Collect");
    }

    void GoLive() {
        player.WaitForView(game);
        player.WaitFor("Go Live!");
        player.Settle();
        player.Tap("Go Live!");
    }

    static BackgroundState Music() { return BackgroundAudioController::Instance().CurrentState(); }

    /// Plays the mini game and taps through its hints. Taps only good items if `skilfully` is true, and only bad ones
    /// otherwise.
    void StreamUntil(const std::function<bool()>& isDone, bool skilfully = true) {
        // The condition does the playing: it runs again until it returns true, and each run taps
        // either a hint or the matching items. `isDone` is asked first, so nothing is tapped after
        // the end.
        Await([&] {
            if (isDone())
                return true;
            if (IsHinting())
                player.input.Tap(Vector2{375, 700});
            else
                TapItems(skilfully);
            return false;
        });
    }

    void Stream(bool skilfully) {
        StreamUntil([&] { return player.SeesView(result); }, skilfully);
        // A won game ends with Claim and a lost one with Leave, so either button shows that the
        // popup is ready.
        Await([&] { return player.CanTap("Claim") || player.CanTap("Leave"); });
    }

    void TapItems(bool good) {
        for (const Handle<StreamerCollectableItem>& item : Items()) {
            // An item worth 0 points counts as bad: with `good` set, 5 points are tapped, while 0
            // and -5 are tapped without it.
            if ((item->Schedule()->item->points > 0) == good)
                player.input.Tap(item->Node());
        }
    }

    static bool IsHinting() { return !ConversationStore::Instance().miniGameConversations.IsEmpty(); }

    std::vector<Handle<StreamerCollectableItem>> Items() {
        // Gives an empty list when the play area isn't in sight, since Find needs it to be there.
        // TapItems then does nothing.
        if (!player.Sees("Play Area"))
            return {};
        return player.Find("Play Area").GetComponentsInChildren<StreamerCollectableItem>();
    }
};

TEST_F(MinigameLaunch, TheStoryOffersAStreamThatIsLeftThenLostAndThenWon) {
    StartStory();
    player.SaveScreenshot("minigame_hud");
    player.Tap("Go Live");
    player.WaitForView(game);
    player.SaveScreenshot("minigame_start");
    GoLive();
    EXPECT_EQ(Music(), BackgroundState::MINIGAME);
    player.PressBack();
    player.Settle();
    EXPECT_FALSE(player.SeesView(game)) << "left during the count-in";
    EXPECT_TRUE(player.Sees("Quest Strip")) << "where the reward will wait";
    EXPECT_EQ(Music(), BackgroundState::HOME);

    player.Tap("What's On");
    player.Tap("Go Live");
    GoLive();
    Play(0.5);
    player.PressBack();
    player.Settle();
    player.Tap("What's On");
    EXPECT_TRUE(player.CanTap("Go Live")) << "left during a run";
    // Gives a hint that was still due time to appear, so that the check doesn't pass too early.
    Play(8);
    EXPECT_FALSE(IsHinting()) << "no hint outlives the game";

    player.Tap("Go Live");
    GoLive();
    AwaitText("Tap the happy faces before they float away!");
    player.SaveScreenshot("minigame_hint");
    Stream(false);
    player.SaveScreenshot("minigame_lost");
    EXPECT_TRUE(player.Sees("Try Again"));
    player.Tap("Try Again");
    GoLive();
    EXPECT_EQ(Music(), BackgroundState::MINIGAME);
    Play(6);
    player.SaveScreenshot("minigame_run");
    const Handle<StreamerPopulator> run = player.Find("Play Area").GetComponentInParent<StreamerPopulator>();
    int points = 0, pointsAtCheer = 0;
    // Stores the total from the run's state instead of adding up items, so points from before the
    // callback was added count too. The callbacks write to local variables, which have to outlive
    // the run.
    run->OnCollectedPoints.Add([&](Streamer::ItemCategoryType) { points = run->State()->CollectedPoints(); });
    // Copies the total recorded last. If the target were 100, a cheer with 95 recorded would fail
    // the check below, and so would no cheer at all, which leaves 0.
    run->OnCollectedTargetPoints.Add([&] { pointsAtCheer = points; });
    Stream(true);
    EXPECT_GE(pointsAtCheer, run->State()->TargetPoints()) << "the chat cheers at the tap after the target";
    player.SaveScreenshot("minigame_won");
    const int gems = server.Saved("bank_account.points").As<int>();
    player.Tap("Claim");
    // Waits for exactly 15 more than before the claim: from 40 gems the saved value has to become
    // 55.
    Await([&] { return server.Saved("bank_account.points") == Value(gems + 15) && !player.SeesView(game); });
    player.Settle();
    player.SaveScreenshot("minigame_claimed");
    player.Tap("What's On");
    EXPECT_TRUE(player.CanTap("Go Live")) << "for the next level";
}

TEST_F(MinigameLaunch, TheLastStreamsHaveBonusesAndEndTheStory) {
    StartStory();
    player.Tap("Close Events");
    // One of item 802 stands in for a first win, so the reward can be collected in the list of
    // stories without playing.
    server.ChangePlayer(R"({"user_items": {"802": {"counter_unit_id": 802, "count": 1}}})");
    ClaimInStories();
    player.WaitFor("Win the live stream game a second time");
    player.Tap("Go Live");
    GoLive();
    StreamUntil([&] { return player.Sees("Bonus points! Tap the giant face again and again until it breaks."); });
    player.SaveScreenshot("minigame_ring");
    // Several hints may follow one another, so this taps until none is left. The items get their
    // turn after that.
    while (IsHinting())
        player.Tap("Conversation");
    Play(0.5);
    TapItems(true);
    Play(0.2);
    player.SaveScreenshot("minigame_bonus");
    Stream(true);

    // Leaves the popup without claiming. The game stays open behind it and offers Leave, and the
    // reward is then collected in the list of stories.
    player.PressBack();
    player.WaitFor("Leave");
    player.SaveScreenshot("minigame_over");
    EXPECT_TRUE(player.SeesView(game) && !player.SeesView(result));
    player.Tap("Leave");
    ClaimInStories();
    while (!player.CanTap("What's On"))
        player.PressBack();
    player.Tap("What's On");
    player.WaitFor("Go Live");
    player.Tap("Go Live");
    GoLive();
    AwaitText("A star! Tap it quickly: it gives you a lot of points.");
    while (IsHinting())
        player.Tap("Conversation");
    Play(1.2);
    player.SaveScreenshot("minigame_star");
    Stream(true);
    player.Tap("Claim");
    Await([&] { return server.Saved("story_quests.results.6.completed_count") == Value(1); });
    player.Settle();
    player.SaveScreenshot("minigame_end");
    EXPECT_FALSE(player.Sees("Go Live"));
}

TEST_F(MinigameLaunch, ADesignerMakesALevelThatIsThereAfterARelaunch) {
    if (!IsDebugBuild())
        GTEST_SKIP() << "Only debug builds have the level editor in their menu.";
    StartNewGame({.livingRoom = 2});
    const auto openLevelSelect = [&] {
        // The entry may be in sight already because the menu is still open; tapping Menu again is
        // then left out.
        if (!player.CanTap("Mini Game"))
            player.Tap("Menu");
        player.Tap("Mini Game");
        player.WaitForView("Minigame/MiniGameScreen");
    };
    const auto openEditor = [&] {
        openLevelSelect();
        player.Tap("Edit");
        player.WaitForView("Minigame/Editor");
        player.Settle();
    };
    openEditor();
    player.Tap("Delete");
    AwaitText("This level is shipped with the game and cannot be deleted.");
    player.Tap("Duplicate");
    player.Tap("Tutorials: 0");
    player.Tap("Add New Trigger");
    EXPECT_TRUE(player.Sees("Trigger: `InactivityTrigger`"));
    player.SaveScreenshot("minigame_editor");
    player.Tap("Export");
    player.Tap("Import");
    EXPECT_TRUE(player.Sees("Level 4") && player.Sees("Tutorials: 1"));
    player.Tap("Zip");
    player.Tap("Unzip");
    // Unzip adds a level instead of replacing the one shown: the number goes from 4 to 5, and the
    // added trigger comes along.
    EXPECT_TRUE(player.Sees("Level 5") && player.Sees("Tutorials: 1"));
    player.Type("Level Text", "not a level");
    for (const char* import : {"Import", "Unzip"}) {
        player.Tap(import);
        // The text is not a level, so both ways of importing have to log an error.
        EXPECT_FALSE(log.TakeErrors().empty()) << import;
    }
    player.Tap("Delete");
    EXPECT_TRUE(player.Sees("Level 4"));
    // Quits with Level 4 still there, so that the launch below has to read it from what was
    // stored.
    Quit();

    Launch();
    AwaitGame();
    openEditor();
    for (int level = 0; level < 6; ++level)
        player.Tap("Next");
    EXPECT_TRUE(player.Sees("Level 4") && player.Sees("Tutorials: 1"));
    player.Tap("Delete");
    player.Tap("Close");
    openLevelSelect();
    EXPECT_TRUE(player.Sees("Level 3"));
    player.Tap("Play");
    GoLive();
    AwaitText("Don’t be shy");
    player.PressBack();
    EXPECT_TRUE(player.SeesView(game)) << "which waits until the hint has been read";
    while (IsHinting())
        player.Tap("Conversation");
    player.PressBack();
    player.Settle();
    EXPECT_FALSE(player.SeesView(game));
    Play(8);
    EXPECT_FALSE(IsHinting()) << "no hint outlives the game";
    player.PressBack();
    EXPECT_TRUE(player.CanTap("Home"));
}

} // namespace
} // namespace Pellory
