/*
 * Shows a toast, restarts the application while it is up, and checks that a second toast still
 * appears.
 */
#include "game/boot/pellory_application.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using ToastLaunchTest = LaunchTest;

TEST_F(ToastLaunchTest, ToastsShowOverTheHomeAlsoAfterARestartThatCutOneShort) {
    StartNewGame();
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchError, "Before");
    AwaitText("Before");
    // The text was awaited first, so the restart hits a toast that is really on the screen.
    PelloryApplication::Restart();
    AwaitGame();
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::IncomingDefensiveReinforcements, {1200, "Willow"}, {});
    AwaitText("Willow is coming to help");
    player.SaveScreenshot("toast_over_home");
}

} // namespace
} // namespace Pellory
