#include "game/common/scenes/vignette_controller.h"
#include "game/story/model/tutorial/tutorial_store.h"
#include "tests/journeys/launch_fixture.h"

namespace Pellory {
namespace {

class NewcomerJourney : public LaunchTest {
protected:
    static int CurrentStage() { return TutorialStore::Instance().currentTutorialStage.Get(1); }

    /// Does only what a newcomer is told: hears what is said, and taps what is pointed at.
    void PlayTo(int stage) {
        for (int taps = 0; CurrentStage() < stage; ++taps) {
            ASSERT_LT(taps, 60) << Join(player.ShownTexts(), " | ");
            Await(
                [this, stage] { return player.Sees("Conversation") || player.IsGuided() || CurrentStage() >= stage; });
            player.SaveScreenshot(Format("newcomer_{0:00}", taps));
            if (player.Sees("Conversation"))
                player.TapAt("Conversation");
            else if (player.IsGuided())
                player.TapPointedAt();
            Play(1);
        }
    }
};

TEST_F(NewcomerJourney, TheWholeTutorialIsPlayedByTappingWhatIsPointedAt) {
    StartNewGame({.isNewcomer = true});
    PlayTo(4);
    player.SaveScreenshot("newcomer_end");
}

} // namespace
} // namespace Pellory
