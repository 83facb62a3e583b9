/*
 * Raises heroes in level, tier and talent by tapping through the client, then checks the client's
 * store and, for the items spent, the server's save. The helpers depend on where the player is:
 * the roster must be open before a hero is improved, and buying starts from a hero's progression
 * view and ends at the home, so the roster has to be opened again afterwards. Each rise is awaited
 * in the store before the next tap relies on it.
 */
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/user_hero.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

class HeroProgressionLaunch : public LaunchTest {
protected:
    static constexpr int mabel = 1;
    static constexpr int otto = 2;

    void OpenRoster() {
        player.Tap("Menu");
        player.Tap("Razezes");
        player.WaitFor("Roommates");
    }

    // Needs the roster, where the hero's name can be tapped. One text on each view tells that it
    // has arrived: "Destress" for the hero, "Talents" for the progression.
    void Improve(const std::string& hero, const std::string& progression) {
        player.Tap(hero);
        player.WaitFor("Destress");
        player.Tap(progression);
        player.WaitFor("Talents");
        player.Advance(1);
    }

    /// Goes from the progression view of a hero to the inventory, buys items there, and returns to the home.
    void BuyInInventory(const std::string& item, int count) {
        player.Tap("Back");
        player.WaitFor("Destress");
        // The first press returns to the roster, and the others clear the way to the menu. The
        // number is fixed, so a view added on this path would need another press.
        for (int opened = 0; opened < 3; ++opened)
            player.PressBack();
        player.Tap("Menu");
        player.Tap("Inventory");
        player.Tap("Shop");
        player.Tap("Training");
        player.TapInCell(item, "Buy");
        player.Type("Amount", ToText(count));
        // The first "Buy" was the one in the item's cell. This one confirms the purchase once the
        // amount is typed.
        player.Tap("Buy");
        AwaitText(Format("You purchased {0} x {1}", item, count));
        player.PressBack();
        player.PressBack();
    }

    // The pointer to a member lets one helper wait for level, tier or rank. The value must match
    // exactly, so a hero who went past it would not end the wait.
    void AwaitHero(int UserHero::* member, int value, int heroType = mabel) {
        Await([=] { return HeroStore::Instance().userHeroes.At(heroType).Get()->*member == value; });
        player.Settle();
    }
};

TEST_F(HeroProgressionLaunch, AHeroRisesToTheTopInEveryWay) {
    StartNewGame();
    OpenRoster();
    Improve("Mabel", "Improve Level");
    player.Tap("Level Up");
    AwaitHero(&UserHero::level, 2);
    // Reads the server's save, so the level-up is known to have been paid for there and not just
    // shown by the client.
    EXPECT_EQ(server.Saved("user_items.401.count"), 2);
    player.SaveScreenshot("journey_level_up");

    BuyInInventory("Evening Class", 2);
    server.ChangePlayer(R"({"user_items": {"403": {"counter_unit_id": 403, "count": 2, "last_modified": 9}}})");
    OpenRoster();
    Improve("Mabel", "Improve Level");
    player.Tap("Level Up to Max");
    // Level 5 is as far as the first tier goes. The next tier asks for level 10, as the text after
    // the promotion says.
    AwaitHero(&UserHero::level, 5);
    player.Tap("Tier");
    player.Tap("Tier Information");
    player.WaitForView("Heroes/HeroTierUpgradeInfo");
    player.Tap("Ability");
    player.WaitFor("Eye for Colour");
    player.TapAt("Tiers");
    player.PressBack();
    player.Tap("Tier Up");
    player.WaitFor("Finish");
    player.SaveScreenshot("journey_tier_up");
    player.Tap("Finish");
    AwaitHero(&UserHero::heroTier, 2);
    player.WaitFor("This Razeze needs level 10");

    player.Tap("Talents");
    player.Tap("Ability");
    player.Tap("Outside");
    player.Tap("Improve");
    AwaitText("upgraded to level 2");
    AwaitHero(&UserHero::heroRank, 2);
    player.SaveScreenshot("journey_talent");
    player.Tap("Store");
    player.WaitForView("Store/StoreDialog");
    player.PressBack();
    player.WaitFor("Destress");
    player.Advance(1);
    player.SaveScreenshot("journey_after_store");
}

TEST_F(HeroProgressionLaunch, ATierUpRunsOutOrIsSpedUpWithAnItem) {
    StartNewGame();
    // Both heroes start at level 5 with no end to their level's experience, which puts them at the
    // top of their tier and lets the tier-up begin at once. One of them will wait for it and the
    // other will use the single item 106.
    server.ChangePlayer(R"({"user_items": {"106": {"counter_unit_id": 106, "count": 1, "last_modified": 9},
                                           "403": {"counter_unit_id": 403, "count": 4, "last_modified": 9}},
        "user_heroes": {"1": {"level": 5, "experience": 1000, "level_experience_start": 1000, "level_experience_end": null},
                        "2": {"level": 5, "experience": 1000, "level_experience_start": 1000, "level_experience_end": null}}})");
    OpenRoster();
    Improve("Mabel", "Improve Tier");
    player.Tap("Tier Up");
    player.WaitFor("Finish");
    // Nothing is tapped between the start and this wait, so the tier must come by the passing of
    // time alone.
    AwaitHero(&UserHero::heroTier, 2);
    player.Tap("Back");
    player.WaitFor("Destress");
    player.PressBack();

    Improve("Otto", "Improve Tier");
    player.Tap("Tier Up");
    player.WaitFor("Speed Up");
    player.Tap("Speed Up");
    player.SaveScreenshot("journey_tier_up_items");
    EXPECT_FALSE(player.Sees("Watch")) << "no video can hurry it";
    player.TapInCell("Pep Talk", "Use");
    player.Tap("Yes");
    AwaitHero(&UserHero::heroTier, 2, otto);
    // The player was given one of this item, so using it must leave 0.
    EXPECT_EQ(server.Saved("user_items.106.count"), 0);
    player.SaveScreenshot("journey_tier_up_done");
}

} // namespace
} // namespace Pellory
