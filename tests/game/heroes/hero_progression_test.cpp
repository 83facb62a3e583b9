/*
 * Takes a hero through levels, tiers and talents, both in the view with three tabs and in the
 * views for a single kind of progress. A test puts Mabel into a state with `Receive`, gives the
 * player items or resources, taps the button, and answers the call with her next state. The views
 * must follow this data while they are open. Two tests call `HeroLevelUp` directly to check which
 * items a level takes.
 */
#include "game/heroes/ui/hero_level_up.h"
#include "game/heroes/ui/hero_progression_buttons.h"
#include "game/heroes/ui/razeze_main_level_up_populator.h"
#include "game/heroes/ui/razeze_upgrade_tier_view_populator.h"
#include "tests/game/heroes/hero_fixture.h"
#include "tests/game/inventory/inventory_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/navigation/navigation_controller.h"

namespace Pellory {
namespace {

class HeroProgressionTest : public WithPossessions<WithInterface<HeroTest>> {
protected:
    static constexpr int paperback = 401;
    static constexpr int medal = 403;
    // These values are passed to the view as the number of its first tab, so their order must
    // match that of the tabs.
    enum Tab { stats, tier, talents };

    void SetUp() override {
        WithPossessions::SetUp();
        // Level 3 runs from 300 to 600 experience, so 350 is shown as 50/300. The talent has 12 -
        // 10 = 2 of the 20 shards it needs.
        Receive(Having(mabel, {{"level", 3},
                               {"experience", 350},
                               {"level_experience_start", 300},
                               {"level_experience_end", 600},
                               {"shards", 12},
                               {"rank_shards_start", 10},
                               {"rank_shards_end", 30}}));
    }

    void Open(int heroType, Tab tab) {
        Present({"Heroes/RazezeMainLevelUp", "sub_dialog"},
                RazezeMainLevelUpPopulator::BuildArgs(heroType, /*onShowMainScreen=*/nullptr, tab));
        player.Advance(1);
    }

    // The null end means that more experience leads to no further level. The hero needs a tier-up
    // first.
    static DictionaryRef AtLevelCap() {
        return {{"level", 5}, {"experience", 1000}, {"level_experience_end", Value()}};
    }
};

TEST_F(HeroProgressionTest, ALevelTakesTheLeastValuableItems) {
    Open(mabel, stats);
    player.SaveScreenshot("progression_stats");
    EXPECT_TRUE(player.Sees("50/300"));

    // Without any items the tap must not send a call. What it opens is closed again by
    // `PressBack`.
    player.Tap("Level Up");
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
    player.Settle();
    player.SaveScreenshot("progression_not_enough");
    player.PressBack();

    // Mabel lacks 250 experience. Each paperback gives 100, so two are too few and three are
    // taken. The bar already counts what the player owns: 50 + 300 = 350 of 300.
    ReceiveItem(paperback, 3);
    player.Settle();
    EXPECT_TRUE(player.Sees("350/300"));
    player.Tap("Level Up");
    // The answer adds the 300 to her 350. At 650 she is in level 4, which runs from 600 to 1000.
    ExpectCall("game/hero/feed_experience_items/", {{"hero_type", mabel}, {"counter_unit_amount_map", R"({"401":3})"}})
        .Answer(ToJson(Having(
            mabel,
            {{"level", 4}, {"experience", 650}, {"level_experience_start", 600}, {"level_experience_end", 1000}})));
    player.Settle();
    EXPECT_TRUE(player.Sees("Level 4"));
}

TEST_F(HeroProgressionTest, TheHandGoesOnceTheHeroHasImprovedWhicheverButtonDidIt) {
    using enum HeroProgressionType;
    HeroProgressionButtons::AddNavigationHintForProgressionType(mabel, HERO_LEVEL, {{HERO_LEVEL, "hero_level_up"}});
    // More experience within the same level must not remove the hint. The new level below does,
    // although no button was tapped, because the hint follows the hero's record.
    Receive(Having(mabel, {{"level", 3}, {"experience", 400}}));
    EXPECT_TRUE(NavigationController::Instance().NavigationTarget());
    Receive(Having(mabel, {{"level", 5}}));
    EXPECT_FALSE(NavigationController::Instance().NavigationTarget());
}

TEST_F(HeroProgressionTest, TheMinimumFoodIsOfOneKindAndRoundedUp) {
    // A paperback is worth 100, so 250 needs 2.5 of them, rounded up to 3, while 300 needs exactly
    // 3. The player owns none here: the map tells what is needed, not what is there.
    EXPECT_EQ(HeroLevelUp::GetMinimumFoodMap(250), (Dictionary<int, int64_t>{{paperback, 3}}));
    EXPECT_EQ(HeroLevelUp::GetMinimumFoodMap(300), (Dictionary<int, int64_t>{{paperback, 3}}));
    // With single precision, the result would be one item too few.
    EXPECT_EQ(HeroLevelUp::GetMinimumFoodMap(20'000'001), (Dictionary<int, int64_t>{{paperback, 200'001}}));
}

TEST_F(HeroProgressionTest, WithdrawnFoodIsForThoseWhoHaveEnoughOfIt) {
    // Two of these items, worth 50 each, cover exactly 100. For 101 it would take three, but the
    // player has two, so the result falls back to two paperbacks.
    ReceiveTables(R"({"items": {"9": {"id": 9, "type": 101, "value": 50}}})");
    Receive(R"({"user_items": {"9": {"counter_unit_id": 9, "count": 2, "last_modified": 9}}})");
    EXPECT_EQ(HeroLevelUp::GetMinimumFoodMap(100), (Dictionary<int, int64_t>{{9, 2}}));
    EXPECT_EQ(HeroLevelUp::GetMinimumFoodMap(101), (Dictionary<int, int64_t>{{paperback, 2}}));
}

TEST_F(HeroProgressionTest, TheTierTabLeadsThroughATierUp) {
    Receive(Having(mabel, AtLevelCap()));
    ReceiveItem(medal, 2);
    ReceiveResource(coins, 9000);
    ReceiveResource(snacks, 9000);
    // The price follows a line between the two points, at 40 for 60 seconds. With about 58 seconds
    // left it is 38.7, shown as 39. After 30 more seconds it is 18.7, shown as 19.
    ReceiveConfig(
        R"({"pricing": {"time_resource_prices": {"1": [{"seconds": 0, "points": 0}, {"seconds": 60, "points": 40}]}}})");
    Open(mabel, stats);
    player.SaveScreenshot("progression_stats_at_cap");
    // At the level cap this button gives a hint instead of sending a call.
    player.Tap("Level Up");
    player.WaitFor("Tier up first.");

    player.Tap("Tier");
    player.Advance(1);
    player.SaveScreenshot("progression_tier");
    player.Tap("Tier Up");
    // The answer holds just the timer. Mabel's tier doesn't change yet, and the tab must show the
    // wait.
    TakeCall("game/hero/tier_up/").Answer(ToJson(DictionaryRef{{"hero_tier_timer", Timer(mabel, 2, 60)}}));
    player.Settle();
    player.SaveScreenshot("progression_tier_running");
    EXPECT_TRUE(player.Sees("Finish now for 39 Coins"));
    player.Advance(30);
    EXPECT_TRUE(player.Sees("Finish now for 19 Coins"));

    player.Tap("Speed Up");
    player.Settle();
    player.SaveScreenshot("progression_tier_speedup");
    // Leaves the speed-up view, because "Finish" belongs to the tab beneath it.
    player.PressBack();
    player.Tap("Finish");
    TakeCall("game/hero/speedup_tier_up_with_resources").Refuse("Not today");
    player.WaitFor("Not today");
}

TEST_F(HeroProgressionTest, AnyViewCanShowWhatATierTakes) {
    const auto presentTierUp = [this] {
        return Present({"Heroes/HeroTierUp", "sub_dialog"}, {mabel})->GetComponent<RazezeUpgradeTierViewPopulator>();
    };
    auto screen = presentTierUp();
    // Captures `screen` by reference, so after the assignment further down it reads from the new
    // view. The values come from the populator itself, which also covers keys that a view needn't
    // display.
    const auto shownText = [&](const char* key) { return screen->GetData().Get(key).ToString(); };
    EXPECT_EQ(shownText("tier_up_info_params"), R"(["Heroes/HeroTierUpgradeInfo","modal",1,1,1])");
    EXPECT_EQ(shownText("require_shard_item_img"), "Heroes/Mabel/Avatar");
    EXPECT_EQ(shownText("time_left"), "0");
    // Runs the callback as a tap on a requirement would, with the reward's type, id and amount.
    screen->GetCallback("on_requirement_clicked")(ListRef{RewardType::ITEM, medal, 2});
    player.WaitForView("Common/CostDetailPopup");
    player.PressBack();

    Receive({{"hero_tier_timer", Timer(mabel, 2, 60)}});
    player.Settle();
    // The clock runs on while the view settles, which takes two of the 60 seconds.
    EXPECT_EQ(shownText("time_left"), "00:00:58");

    CloseAllViews();
    // Mabel is now at her last tier. There is nothing left to pay for, so the button is off and
    // the amount is 0.
    Receive(Having(mabel, {{"hero_tier", 3}}));
    screen = presentTierUp();
    EXPECT_EQ(shownText("upgrade_button_enabled"), "False");
    EXPECT_EQ(shownText("resource_require_number"), "0");
}

TEST_F(HeroProgressionTest, ATalentImprovesWithItsShards) {
    // The five shards beyond the end of 30 aren't lost. In the answer they count towards the next
    // rank, which runs from 30 to 70.
    Receive(Having(mabel, {{"shards", 35}, {"rank_shards_start", 10}, {"rank_shards_end", 30}}));
    Open(mabel, talents);
    player.SaveScreenshot("progression_talents");
    player.Tap("Improve");
    TakeCall("game/hero/rank_up/")
        .Answer(ToJson(
            Having(mabel, {{"hero_rank", 2}, {"shards", 35}, {"rank_shards_start", 30}, {"rank_shards_end", 70}})));
    player.WaitFor("Eye for Colour upgraded to level 2");
    player.SaveScreenshot("progression_talents_improved");
}

TEST_F(HeroProgressionTest, OnlyTheSelectedTabIsThere) {
    Open(mabel, stats);
    // The taps follow each other without a `Settle`, so a tab is left soon after it was chosen.
    // Even then, no button of an earlier tab may remain.
    player.Tap("Tier");
    player.Tap("Stats");
    player.Tap("Talents");
    player.Tap("Stats");
    player.Advance(1);
    EXPECT_TRUE(player.CanTap("Level Up"));
    EXPECT_FALSE(player.CanTap("Tier Up"));
    EXPECT_FALSE(player.CanTap("Improve"));
    player.Tap("Back");
    player.Advance(1);
    EXPECT_FALSE(player.SeesView("Heroes/RazezeMainLevelUp"));
}

TEST_F(HeroProgressionTest, AMaxedHeroIsCelebrated) {
    // Tier, rank and level are at their highest, and the null end leaves no further level.
    Receive(Having(mabel, {{"hero_tier", 3},
                           {"hero_rank", 3},
                           {"level", 15},
                           {"level_experience_end", Value()},
                           {"shards", 80},
                           {"rank_shards_start", 70}}));
    Open(mabel, stats);
    player.Advance(3);
    player.SaveScreenshot("progression_maxed_stats");
    // Each tab has the same button, but its message names another attribute. The message must be
    // closed before the next tab can be tapped.
    for (const auto& [tab, attribute] : {std::pair("Stats", "Level"), {"Tier", "Star"}, {"Talents", "Talent"}}) {
        player.Tap(tab);
        player.Advance(1);
        player.SaveScreenshot(Format("progression_maxed_{0}", attribute));
        player.Tap("All Done!");
        EXPECT_TRUE(player.Sees(Format("You've reached the max {0}", attribute)));
        player.Tap("Okay");
    }
}

TEST_F(HeroProgressionTest, AHeroWhoCannotImproveBreaksNoTab) {
    // Juniper has no record in this test, and 99 is no hero at all. There are no expectations,
    // because the check is that opening and tapping don't fail.
    for (const int heroType : {juniper, 99}) {
        Open(heroType, stats);
        player.Tap("Tier");
        player.Tap("Talents");
        CloseAllViews();
    }
}

TEST_F(HeroProgressionTest, LevelAndTierHaveViewsOfTheirOwn) {
    Present({"Heroes/HeroLevelUp", "sub_dialog"}, {mabel});
    player.SaveScreenshot("hero_level_up");
    CloseAllViews();
    Receive(Having(mabel, AtLevelCap()));
    ReceiveItem(medal, 2);
    ReceiveResource(coins, 9000);
    ReceiveResource(snacks, 9000);
    Present({"Heroes/HeroTierUp", "sub_dialog"}, {mabel});
    player.SaveScreenshot("hero_tier_up");
    player.Tap("Tier Up");
    TakeCall("game/hero/tier_up/").Answer(ToJson(DictionaryRef{{"hero_tier_timer", Timer(mabel, 2, 60)}}));
    player.Settle();
    EXPECT_TRUE(player.CanTap("Speed Up"));
    EXPECT_FALSE(player.Sees("Tier Up!")) << "there is a wait first";
    // The timer alone brought no celebration. This record with the new tier does, and the view
    // then closes.
    Receive(Having(mabel, {{"hero_tier", 2}, {"row_version", 9}}));
    player.WaitFor("Tier Up!");
    player.Settle();
    EXPECT_FALSE(player.SeesView("Heroes/HeroTierUp"));
}

TEST_F(HeroProgressionTest, CompletingTheLastTalentIsNoMistake) {
    // At rank 2 the 100 shards exceed the end of 70, so Mabel can improve. The null end at rank 3
    // means that no rank follows.
    const auto atRank = [](int rank, const Value& rankShardsEnd) {
        return Having(mabel,
                      {{"hero_tier", 3}, {"hero_rank", rank}, {"shards", 100}, {"rank_shards_end", rankShardsEnd}});
    };
    Receive(atRank(2, 70));
    Present({"Heroes/HeroRankUp", "dialog"}, {mabel});
    player.Tap("Improve");
    // The answer leaves nothing to improve while the view is still open. It must celebrate the
    // last rank, and not complain as if the player had asked for one more.
    TakeCall("game/hero/rank_up/").Answer(ToJson(atRank(3, Value())));
    player.Advance(1);
    EXPECT_FALSE(player.Sees("No more talents to rank up!"));
    player.WaitFor("Eye for Colour upgraded to level 3");
}

} // namespace
} // namespace Pellory
