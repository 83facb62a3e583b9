/*
 * Opens the smaller hero views one at a time and taps through them: choosing a hero, changing
 * rooms, tiers, talents, hiring and abilities. The views get their arguments from a populator's
 * `BuildArgs` or as a plain list with the hero type. Results come back in two ways: a callback
 * reports the picked hero, while other choices send a call that the test answers or refuses.
 * Screenshots are saved along the way.
 */
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/records/skill.h"
#include "game/heroes/ui/hero_floor_action_menu_child_populator.h"
#include "game/heroes/ui/hero_selection_dialog_populator.h"
#include "game/heroes/ui/hero_selection_popup_populator.h"
#include "game/heroes/ui/hero_skill_detail_populator.h"
#include "game/heroes/ui/hero_tier_upgrade_info_populator.h"
#include "game/heroes/ui/hero_tier_upgrade_results_populator.h"
#include "tests/game/harness/answers.h"
#include "tests/game/heroes/hero_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

class HeroPopupsTest : public WithInterface<HeroTest> {
protected:
    // The base must come first, because it starts the application that receives these heroes.
    // Mabel is hurt and has a room, Otto is hired without a room, and Juniper isn't hired. Wren
    // has no record until a test adds one.
    void SetUp() override {
        WithInterface<HeroTest>::SetUp();
        Receive(Having(mabel, {{"level", 3}, {"health", 60}}));
        Receive(Having(otto, {{"post_id", Value()}}));
        Receive(Having(juniper, {{"active", false}}));
    }

    static ViewLayerPair Popup(const std::string& name) { return {"Heroes/" + name, "modal"}; }
};

TEST_F(HeroPopupsTest, OnlyHiredHeroesWhoAreNotDisabledCanBePicked) {
    int pickedHeroType = 0;
    const auto onPick = [&](const Ref<UserHero>& hero) { pickedHeroType = hero->heroType; };
    const auto isMabel = [](const Ref<UserHero>& hero) { return hero->heroType == mabel; };
    // Of the four types offered, Juniper isn't hired and 99 has no record. The predicate disables
    // Mabel, who stays visible: a tap on her leaves `pickedHeroType` at 0, while a tap on Otto
    // sets it to 2 and closes the popup.
    Present(Popup("HeroSelectionPopup"),
            HeroSelectionPopupPopulator::BuildArgs(onPick, otto, std::vector{juniper, otto, 99, mabel}, isMabel));
    player.SaveScreenshot("hero_selection");
    EXPECT_FALSE(player.Sees("Juniper"));
    player.Tap("Mabel");
    EXPECT_EQ(pickedHeroType, 0);
    player.Tap("Otto");
    EXPECT_EQ(pickedHeroType, otto);
    player.Settle();
    EXPECT_FALSE(player.SeesView("Heroes/HeroSelectionPopup"));
}

TEST_F(HeroPopupsTest, ARoomsNewResidentIsLookedAtAndConfirmed) {
    // Replaces the record from `SetUp`. Juniper is now hired but has no room, like Otto and Wren.
    Receive(Having(juniper, {{"post_id", Value()}}));
    Receive(Having(wren, {{"post_id", Value()}}));
    int pickedHeroType = 0;
    const auto onPick = [&](const Ref<UserHero>& hero) { pickedHeroType = hero->heroType; };
    const auto isWren = [](const Ref<UserHero>& hero) { return hero->heroType == wren; };
    Present({"Heroes/HeroSelectionDialog", "dialog"}, HeroSelectionDialogPopulator::BuildArgs(onPick, isWren, isWren));
    for (const char* name : {"Otto", "Juniper", "Wren"}) {
        player.Tap(name);
        player.WaitFor("Details");
        player.Settle();
        player.SaveScreenshot(std::string("hero_tap_preview_") + name);
    }
    // The loop ended at Wren, whom the predicates match, so her preview is the one that must not
    // offer the move.
    EXPECT_FALSE(player.CanTap("Move in"));
    player.Tap("Otto");
    player.Settle();
    player.Tap("Details");
    player.WaitForView("Heroes/RazezeDetailListDialog");
    player.PressBack();
    player.Settle();
    // After the return from the details, Otto is tapped again to bring up the preview with "Move
    // in".
    player.Tap("Otto");
    player.Settle();
    player.Tap("Move in");
    EXPECT_EQ(pickedHeroType, otto);
    player.Settle();
    EXPECT_FALSE(player.SeesView("Heroes/HeroSelectionDialog"));
}

TEST_F(HeroPopupsTest, AResidentChangesRoomsOrMovesOut) {
    Receive(Answers::Land(11));
    // Land 12 would be Otto's by default, but `SetUp` leaves him without a post. So Mabel's room
    // and one empty room are on offer.
    Receive(Answers::Land(12));
    Present({"Home/RazezeRoomOverlay", "room"}, {mabel});
    player.Tap("Move");
    player.Settle();
    player.SaveScreenshot("hero_room_menu");
    player.Tap("Another Room");
    player.Settle();
    player.SaveScreenshot("hero_room_choice");
    // Mabel lives here already, so this choice must not send a call.
    player.Tap("Mabel's Room");
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
    player.Tap("Another Room");
    player.Tap("Empty Room");
    // The refusal must show the server's message and leave the menu usable, since the next taps go
    // on from there.
    TakeCall("game/hero/assign_hero").Refuse("Not today");
    player.WaitFor("Not today");
    player.Tap("Okay");

    player.Tap("Move Out");
    player.Tap("OK");
    TakeCall("game/hero/unassign_hero").Refuse("Not today");
    player.WaitFor("Not today");
    player.Tap("Okay");

    // Now Mabel is away. Both choices must end in an error message on the client, without asking
    // the server.
    Receive(Having(mabel, {{"location_type", 220}, {"location_id", 9}}));
    for (const char* choice : {"Another Room", "Move Out"}) {
        player.Tap(choice);
        player.WaitFor("Error");
        player.Tap("Okay");
    }
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
    player.Tap("Outside");
    player.Settle();
    EXPECT_FALSE(player.Sees("Move Out"));
}

TEST_F(HeroPopupsTest, TiersListWhatEachOfThemAdds) {
    // Adds two tiers for Mabel. Tier 3 is marked as active and tier 4 is not, so the screenshot
    // shows how the list treats each.
    ReceiveTables(R"({"hero_tiers": {"1": {
        "3": {"hero_type": 1, "hero_tier": 3, "active": true}, "4": {"hero_type": 1, "hero_tier": 4}}}})");
    Present(Popup("HeroTierUpgradeInfo"),
            HeroTierUpgradeInfoPopulator::BuildArgs(mabel, /*currentTier=*/1, /*currentRank=*/1));
    player.SaveScreenshot("hero_tiers");
    Present(Popup("HeroTierUpgradeResults"), HeroTierUpgradeResultsPopulator::BuildArgs(mabel, /*heroTier=*/2));
    player.SaveScreenshot("hero_tier_results");
    EXPECT_TRUE(player.Sees("Tier 1"));
    EXPECT_TRUE(player.Sees("New talents"));
    player.Tap("Wonderful!");
    player.Settle();
    // No hero has type 99. The popup must log this instead of failing.
    Present(Popup("HeroTierUpgradeInfo"),
            HeroTierUpgradeInfoPopulator::BuildArgs(99, /*currentTier=*/1, /*currentRank=*/1));
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("Hero tiers don't exist for type 99")));
}

TEST_F(HeroPopupsTest, ATalentIsRaisedWithShards) {
    // The rank runs from 10 to 30 shards, so 30 is just enough to improve.
    const DictionaryRef ready{{"shards", 30}, {"rank_shards_start", 10}, {"rank_shards_end", 30}};
    Present({"Heroes/HeroRankUp", "sub_dialog"}, {mabel});
    player.SaveScreenshot("hero_rank_up_short");
    // Arrives while the view is open, which must turn from too few shards to ready without being
    // opened again.
    Receive(Having(mabel, ready));
    player.SaveScreenshot("hero_rank_up");
    player.Tap("Improve");
    TakeCall("game/hero/rank_up/")
        .Answer(ToJson(Having(mabel, {{"hero_rank", 2}, {"rank_shards_start", 30}, {"shards", 30}})));
    player.WaitFor("Eye for Colour upgraded to level 2");
}

TEST_F(HeroPopupsTest, ANewlyHiredHeroIsIntroduced) {
    // The popup introduces whichever hero it is given. Otto has been hired since `SetUp`, and
    // nothing is sent here.
    Present(Popup("HeroUnlockPopup"), {otto});
    player.SaveScreenshot("hero_unlock");
    EXPECT_TRUE(player.Sees("Meet Otto!"));
}

TEST_F(HeroPopupsTest, AnAbilityIsExplainedBesideItsIcon) {
    Receive(Having(mabel, {{"hero_rank", 2}}));
    Present({"Heroes/RazezeDetailDialog", "dialog"}, {mabel});
    player.Tap("Ability");
    player.Settle();
    player.SaveScreenshot("hero_ability");
    EXPECT_TRUE(player.Sees("+15"));
    // A tap elsewhere must close the explanation, and its bonus text must go with it.
    player.Tap("Outside");
    player.Settle();
    EXPECT_FALSE(player.Sees("+15"));

    // This popup takes the skill's record from the tables, not an id or a hero.
    const Ref<Skill> skill = TechTreeStore::Tables().skills["warm_welcome"];
    Present(Popup("HeroSkillDetail"), HeroSkillDetailPopulator::BuildArgs(skill));
    player.SaveScreenshot("hero_skill");
    EXPECT_TRUE(player.Sees("25.0% chance"));
}

} // namespace
} // namespace Pellory
