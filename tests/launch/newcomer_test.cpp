#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/story/model/tutorial/tutorial_store.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;

/// Tests the tutorial in a world that isn't quiet, so that novelties are introduced before the story continues.
class NewcomerLaunch : public LaunchTest {
protected:
    NewcomerLaunch() : LaunchTest(false) {}

    static constexpr const char* pictures = "Hud/AvatarSelectionModal";
    static constexpr const char* name = "Hud/NameChangePopup";

    /// Plays like a newcomer who only does what the game tells them: taps through conversations, and taps what the hand
    /// points at.
    void PlayUntil(const std::function<bool()>& isDone) {
        for (int steps = 0; !isDone(); ++steps) {
            ASSERT_LT(steps, 60) << Join(player.ShownTexts(), " | ");
            if (player.Sees("Conversation"))
                player.TapAt("Conversation");
            else if (player.IsGuided())
                TapPointedAt();
            Play(0.5);
        }
    }

    static int CompletedStage() { return TutorialStore::Instance().currentTutorialStage.Get(1); }

private:
    void TapPointedAt() {
        player.SaveScreenshot(Format("newcomer_{0}", ++screenshots));
        player.TapPointedAt();
    }

    int screenshots = 0;
};

TEST_F(NewcomerLaunch, ANewcomerIsLedToTheFirstRewardAlsoAfterLeavingInBetween) {
    StartNewGame({.isNewcomer = true});
    PlayUntil([] { return CompletedStage() == 1 && JourneyDriver::IsGuided(); });

    Quit();
    Launch();
    AwaitGame();
    Await([] { return JourneyDriver::IsGuided() || JourneyDriver::Sees("Conversation"); });
    EXPECT_FALSE(player.Sees("Conversation")) << "what was heard is not said again";

    // Leaves the upgrade twice. The hand must lead the player back to it.
    for (int visits = 0; visits < 2; ++visits) {
        PlayUntil([] { return JourneyDriver::CanTap("Upgrade"); });
        player.PressBack();
        player.Tap("Bedrooms");
    }

    server.Inject("game/city/complete_building_construction/", Fault::Refuse("The paint is still wet."));
    PlayUntil([] { return JourneyDriver::CanTap("Okay"); });
    player.Tap("Okay");
    log.TakeErrors();
    PlayUntil([] { return CompletedStage() == 3; });
    EXPECT_TRUE(player.SeesView("Home/MainRoomOverlay")) << "the hand has led to the button beside the room";
    EXPECT_FALSE(player.SeesView("Home/RoomUpgradePopup")) << "the player sees how the room changes";

    // Quits the game when it asks the player to choose a picture. After the next launch, it must ask again.
    for (int visits = 0; visits < 2; ++visits) {
        PlayUntil([] { return JourneyDriver::SeesView(pictures); });
        if (visits == 0) {
            Quit();
            Launch();
            AwaitGame();
        }
    }
    player.Settle();
    player.SaveScreenshot("newcomer_picture");
    player.input.Tap(player.Find("Pictures").GetComponentsInChildren<AvatarWidgetPopulator>().back()->Node());
    player.Tap("That's Me!");
    PlayUntil([] { return JourneyDriver::SeesView(name); });
    player.Type("New Name", "hazel");
    player.Tap("Change");
    player.WaitFor("Somebody else already has this name. Please choose another one.");
    Play(1);
    EXPECT_FALSE(player.Sees("Conversation")) << "it goes on only when the name is settled";
    player.Tap("Okay");
    player.SaveScreenshot("newcomer_name");
    player.Type("New Name", "Juniper");
    player.Tap("Change");
    PlayUntil([] { return CompletedStage() == 4; });
    EXPECT_NE(server.Saved("user.avatar_id"), Value(611));
    EXPECT_EQ(server.Saved("user.username"), Value("Juniper"));
    EXPECT_EQ(CountRequests("game/city/start_building_construction/"), 1);
    EXPECT_EQ(CountRequests("game/quests/start_story_quest/"), 1);
}

TEST_F(NewcomerLaunch, ANewcomerWhoHasANameIsAskedForNoOther) {
    StartNewGame({.isNewcomer = true});
    server.ChangePlayer(R"({"user_items": {"601": {"count": 0}}})");
    PlayUntil([] { return JourneyDriver::SeesView(pictures); });
    player.Tap("Close");
    // After the player has closed the view for choosing a profile picture, the hand leads them to the reward of their
    // first quest.
    PlayUntil([] { return JourneyDriver::IsGuided(); });
    player.Tap("Fold Quests");
    PlayUntil([] { return CompletedStage() == 4; });
}

TEST_F(NewcomerLaunch, ANewcomerMayKeepThePictureAndTheNameAndBeginTheStoryByHand) {
    StartNewGame({.isNewcomer = true, .livingRoom = 2});
    server.Inject("game/quests/start_story_quest/", Fault::Refuse("The keys are still being cut."));
    PlayUntil([] { return JourneyDriver::CanTap("Okay"); });
    player.Tap("Okay");
    log.TakeErrors();
    for (const char* offer : {pictures, name}) {
        PlayUntil([&] { return player.SeesView(offer); });
        player.Tap("Close");
    }
    PlayUntil([] { return CompletedStage() == 4; });
    EXPECT_EQ(CountRequests("game/user/select_avatar/"), 0);
}

} // namespace
} // namespace Pellory
