/*
 * Launches the whole client twice against one local server, first as a new player and then with
 * what the first launch left in the data folder. Answers are held back at chosen calls, so that a
 * stage of loading stays on screen long enough to be checked. Requests are counted over both
 * launches.
 */
#include "app/auth/login_auth.h"
#include "game/core/pellory_application.h"
#include "game/core/stores/auth_store.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "tests/journeys/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;
using Launching = LaunchTest;

constexpr const char* loginPath = "game/auth/oauth/";
constexpr const char* createPath = "game/auth/create_user/";
constexpr const char* branchPath = "game/version/get_tech_tree_branch";

TEST_F(Launching, TheFirstCreatesAnAccountAndTheSecondUsesItWithTheCachedTables) {
    Launch();
    player.WaitFor("Play");
    player.SaveScreenshot("launch_new_player");
    EXPECT_EQ(CountRequests(createPath), 0);

    server.Inject(branchPath, Fault::Delay());
    player.Tap("Play");
    player.WaitFor("[3/5] Updating Game Data... 0/3");
    EXPECT_TRUE(player.Sees("Narrative Intro"));
    player.SaveScreenshot("launch_intro");
    server.ReleaseDelayed();
    AwaitGame();
    player.SaveScreenshot("launch_home");
    EXPECT_EQ(CountRequests(branchPath), 3);
    const int userId = UserStore::Instance().UserId();

    Quit();
    server.Inject(loginPath, Fault::Delay());
    Launch();
    player.WaitFor("[2/5] Logging In...");
    player.SaveScreenshot("launch_second");
    server.ReleaseDelayed();
    AwaitGame();
    EXPECT_EQ(server.Requests(loginPath).back().parameters.Get("grant_type"), "refresh_token");
    EXPECT_EQ(UserStore::Instance().UserId(), userId);
    // The count still stands at the 3 of the first launch, so the second one took its tables from
    // the cache instead of asking for them again.
    EXPECT_EQ(CountRequests(branchPath), 3);
    EXPECT_TRUE(TechTreeStore::Tables().items[101]);
}

} // namespace
} // namespace Pellory
