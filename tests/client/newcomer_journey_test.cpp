/*
 * Plays the start of the game by obeying it: `PlayUntil` hears out conversations and taps where
 * the hand points until a condition holds. The test quits and relaunches once the first stage is
 * complete, strays from the hand twice, and then plays on to stage 4. Requests counted at the end
 * show that nothing was started twice.
 */
#include "game/story/model/tutorial/tutorial_store.h"
#include "tests/journeys/launch_fixture.h"

namespace Pellory {
namespace {

class NewcomerJourney : public LaunchTest {
protected:
    /// Does only what a newcomer is told: hears what is said, and taps what is pointed at.
    void PlayUntil(const std::function<bool()>& isDone) {
        for (int steps = 0; !isDone(); ++steps) {
            ASSERT_LT(steps, 40) << Join(player.ShownTexts(), " | ");
            if (player.Sees("Conversation"))
                player.TapAt("Conversation");
            else if (player.IsGuided())
                TapPointedAt();
            // A step with nothing to hear or tap only waits, so 40 steps allow about 20 seconds.
            Play(0.5);
        }
    }

    static int CompletedStage() { return TutorialStore::Instance().currentTutorialStage.Get(1); }

private:
    void TapPointedAt() {
        player.SaveScreenshot(Format("newcomer_{0}", ++pictures));
        player.TapPointedAt();
    }

    // Counts on through all calls of `PlayUntil`, so that no later picture takes an earlier one's
    // name.
    int pictures = 0;
};

TEST_F(NewcomerJourney, ANewcomerIsLedToTheFirstRewardAlsoAfterLeavingInBetween) {
    StartNewGame({.isNewcomer = true});
    PlayUntil([] { return CompletedStage() == 1 && JourneyDriver::IsGuided(); });

    Quit();
    Launch();
    AwaitGame();
    Await([] { return JourneyDriver::IsGuided() || JourneyDriver::Sees("Conversation"); });
    EXPECT_FALSE(player.Sees("Conversation")) << "what was heard is not said again";

    // Straying does not lose the hand.
    for (int visits = 0; visits < 2; ++visits) {
        PlayUntil([] { return JourneyDriver::CanTap("Upgrade"); });
        player.PressBack();
    }
    PlayUntil([] { return CompletedStage() == 4; });
    // Exactly one, as the two visits left with the back key must not have started an upgrade.
    EXPECT_EQ(CountRequests("game/city/start_building_construction/"), 1);
    EXPECT_EQ(CountRequests("game/quests/start_story_quest/"), 1);
}

} // namespace
} // namespace Pellory
