#include "engine/assets/assets.h"
#include "engine/camera/camera.h"
#include "game/core/scene/persistent_reference_singleton.h"
#include "game/core/scene/scene_transition_controller.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

class SceneJourney : public GameTest {
protected:
    static SceneTransitionController& Transitions() { return SceneTransitionController::Instance(); }

    /// As the login does.
    void LoadPersistentScene() {
        Assets::Instantiate("Core/SceneTransitions");
        Await(Transitions().LoadPersistentScene());
        Transitions().LoadNarrativeScene();
    }

    JourneyDriver player{[this](double seconds) { RunSeconds(seconds); }};
};

TEST_F(SceneJourney, TheLoadingScreenCoversTheLastStageAndOpensOnTheHome) {
    LoadPersistentScene();
    EXPECT_TRUE(player.Sees("[5/5] Going Home..."));
    EXPECT_TRUE(player.Sees("A Place Of Your Own")) << "a player without an avatar is told the story";
    EXPECT_TRUE(player.CanTap("Community"));
    player.SaveScreenshot("loading_new_player");

    player.Advance(1);
    EXPECT_TRUE(Transitions().IsHomeSceneRunning());
    EXPECT_FALSE(player.CanTap("Community"));
    player.SaveScreenshot("home_backdrop");
}

} // namespace
} // namespace Pellory
