/*
 * Checks that reported progress unlocks each achievement once, and only after a successful sign-in
 * to the games service. The fixture gives a controller five entries, and `Report` sends it a level
 * and collects what the callback hears.
 */
#include "app/achievements/achievement_config_asset.h"
#include "app/achievements/achievement_controller.h"
#include "platform/device/games_service.h"
#include "tests/engine/engine_fixture.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Achievements : public EngineTest {
protected:
    Achievements() {
        controller->config = New<AchievementConfigAsset>();
        // Two entries share the threshold 5, so a single report can lead to two callbacks.
        controller->config->achievements = {{"level", 1, "one", ""},
                                            {"level", 5, "five", ""},
                                            {"chat", 2, "chat", ""},
                                            {"level", 5, "", ""},
                                            {"level", 10, "ten", ""}};
    }

    /// Reports to the controller that the player has reached this level. Returns the values with which the completion
    /// callback was called.
    std::vector<bool> Report(int64_t level) {
        std::vector<bool> heard;
        controller->TryUnlock("level", level, [&](bool unlocked) { heard.push_back(unlocked); });
        return heard;
    }

    GamesService service;
    Handle<AchievementController> controller = SceneNode::Create("Achievements")->AddComponent<AchievementController>();
};

TEST_F(Achievements, EachThresholdIsUnlockedOnceWhenItIsPassed) {
    // This early report does not use up the threshold 1, which the same level still unlocks after
    // the sign-in.
    EXPECT_THAT(Report(3), ElementsAre(false)) << "before the sign-in";
    RunFrames();
    EXPECT_THAT(Report(0), ElementsAre(false));
    EXPECT_THAT(Report(3), ElementsAre(true));
    // Level 7 passes both entries at 5, so the callback runs twice, but only "five" reaches the
    // service.
    EXPECT_THAT(Report(7), ElementsAre(true, false));
    EXPECT_THAT(Report(7), IsEmpty());
    EXPECT_THAT(Report(10), ElementsAre(true));
    EXPECT_THAT(service.unlocked, ElementsAre("one", "five", "ten"));
}

TEST_F(Achievements, NothingIsUnlockedAfterAFailedSignIn) {
    // Must be set before the first frames run, because the sign-in completes in them.
    service.acceptsSignIn = false;
    RunFrames();
    EXPECT_THAT(Report(10), ElementsAre(false));
    EXPECT_THAT(service.unlocked, IsEmpty());
}

} // namespace
} // namespace Nuvo
