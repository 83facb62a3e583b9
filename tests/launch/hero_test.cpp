/*
 * Follows heroes from the roster to the top: how they are hired, what their close-ups show, and
 * how level, talent and tier rise. The tests drive the client by the texts on the screen and turn
 * to the server to hold back or refuse replies, to grant items and to read what was saved. A tap
 * on a name in the roster hires a hero who is ready to come and opens the close-up of one who is
 * already there, so the order of the taps matters.
 */
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;

// One constant serves for both the injected faults and the count of requests, so the two can't
// drift apart.
constexpr const char* hirePath = "game/hero/hire/";

class HeroLaunch : public LaunchTest {
protected:
    void OpenRoster() {
        player.Tap("Menu");
        player.Tap("Razezes");
        player.WaitFor("Roommates");
    }
};

TEST_F(HeroLaunch, AHeroIsHiredFromTheRosterOnceTheyCanCome) {
    StartNewGame();
    OpenRoster();
    player.SaveScreenshot("hero_roster");
    player.Tap("Information");
    EXPECT_TRUE(player.Sees("Meeting Razezes"));
    player.SaveScreenshot("hero_help");
    player.PressBack();

    // A refusal must leave the hero as ready to be hired as before, so that the player can try
    // again.
    server.Inject(hirePath, Fault::Refuse("Juniper is on tour"));
    player.Tap("Juniper");
    AwaitText("Juniper is on tour");
    player.Tap("Okay");
    EXPECT_TRUE(player.Sees("Ready to meet you"));

    // Holds back the reply so that the second tap falls while the first hire is still under way.
    server.Inject(hirePath, Fault::Delay());
    player.Tap("Juniper");
    player.TapAt("Juniper");
    server.ReleaseDelayed();
    player.WaitFor("Meet Juniper!");
    player.Settle();
    player.SaveScreenshot("hero_hired");
    // One request was refused and one was delayed, which makes 2. If the tap during the delay had
    // sent its own, there would be 3.
    EXPECT_EQ(CountRequests(hirePath), 2);
    player.PressBack();
    player.WaitFor("In your contacts");
    EXPECT_FALSE(player.Sees("Ready to meet you"));
    // The same tap that hired Juniper now opens her close-up.
    player.Tap("Juniper");
    player.WaitFor("Destress");
}

TEST_F(HeroLaunch, TheCarouselShowsEveryHeroInCloseUp) {
    StartNewGame();
    OpenRoster();
    player.Tap("Mabel");
    player.WaitFor("Destress");
    player.SaveScreenshot("hero_carousel");
    player.Tap("Bio");
    EXPECT_TRUE(player.Sees("Resident Painter"));
    player.SaveScreenshot("hero_bio");
    player.PressBack();
    player.Tap("Power");
    EXPECT_TRUE(player.Sees("With all bonuses"));
    player.SaveScreenshot("hero_power");
    player.PressBack();
    player.Tap("Ability");
    EXPECT_TRUE(player.Sees("Eye for Colour"));
    player.SaveScreenshot("hero_ability");
    // A tap beside the ability's text must close it.
    player.TapAt("Mabel");
    EXPECT_FALSE(player.Sees("Eye for Colour"));

    player.Scroll("Heroes", 500);
    player.WaitFor("Otto");
    player.Tap("All Razezes");
    player.SaveScreenshot("hero_quick_pick");
    player.Tap("Wren");
    player.WaitFor("Pops are this Razeze's tokens. Collect enough Pops, and the Razeze can move in!");
    player.PressBack();
    player.Tap("Shard Help");
    EXPECT_TRUE(player.Sees("Meeting Razezes"));
    player.PressBack();
    player.Advance(2);
    player.SaveScreenshot("hero_locked");
    player.PressBack();
    EXPECT_TRUE(player.Sees("Roommates"));
}

TEST_F(HeroLaunch, AHeroIsHiredAndRisesToTheTop) {
    StartNewGame();
    server.ChangePlayer(R"({"user_items": {"402": {"count": 9}, "403": {"count": 6}, "106": {"count": 1}},
                            "resources": {"1": {"amount": 5000}, "2": {"amount": 5000}, "3": {"amount": 5000}}})");
    // Works only from the roster. The short waits let each view come to rest before the next tap.
    const auto open = [&](const char* hero, const char* progression) {
        player.Tap(hero);
        player.WaitFor("Destress");
        Play(1);
        player.Tap(progression);
        Play(1);
    };
    // Starts from a progression view with the level tab open. The level goes to the top first,
    // because only then does the client send the player on to the tier. It returns while the
    // tier-up is still running, so each caller ends it in a different way.
    const auto startTierUp = [&] {
        player.Tap("Level Up to Max");
        player.WaitFor("First raise this Razeze's tier, then their level!");
        player.Tap("Tier");
        Play(1);
        player.Tap("Tier Up");
        player.WaitFor("Finish");
    };
    OpenRoster();
    player.Tap("Juniper");
    player.WaitFor("Meet Juniper!");
    player.PressBack();
    open("Juniper", "Improve Level");
    player.Tap("Level Up");
    player.WaitFor("Juniper upgraded to level 2");
    player.SaveScreenshot("hero_journey_level");
    startTierUp();
    // Leaves while the tier-up runs, so it has to end without a client. The saved tier is read
    // after the next launch.
    Quit();
    Skip(60);
    Launch();
    AwaitGame();
    EXPECT_EQ(server.Saved("user_heroes.3.hero_tier"), 2);

    OpenRoster();
    open("Mabel", "Improve Talents");
    player.Tap("Improve");
    player.WaitFor("Eye for Colour upgraded to level 2");
    player.Tap("Stats");
    Play(1);
    startTierUp();
    // The second way to end a tier-up: with the one item 106 that was granted at the start.
    player.Tap("Speed Up");
    player.Tap("Use");
    player.WaitFor("Mabel promoted to tier 2");
    player.SaveScreenshot("hero_journey_tier");
    player.PressBack();
    player.PressBack();

    // Puts Otto 900 points short of level 10 (4500 - 3600), the level that the third tier needs,
    // so the last promotion is within reach without playing through the earlier ones.
    server.ChangePlayer(R"({"user_heroes": {"2": {"hero_tier": 2, "level": 9, "experience": 3600,
                                                  "level_experience_start": 3600, "level_experience_end": 4500}},
                            "user_items": {"402": {"count": 9}, "403": {"count": 3}},
                            "resources": {"1": {"amount": 9000}, "2": {"amount": 9000}}})");
    open("Otto", "Improve Level");
    startTierUp();
    // The third way: the button in the view itself.
    player.Tap("Finish");
    player.WaitFor("Otto promoted to tier 3");
    player.Tap("All Done!");
    EXPECT_TRUE(player.Sees("You've reached the max Star"));
}

} // namespace
} // namespace Pellory
