/*
 * Plays through the hero screens as a user would: a test opens a view, taps and scrolls by the
 * visible labels, and checks what can be seen or tapped. Tests answer or refuse the game's server
 * calls themselves, and send changed heroes and tables while views are open. Animations and
 * transitions need time, so a test advances, settles or waits before it looks. Some tests also
 * inspect the scene nodes beneath a view, where the text on screen cannot show whether a character
 * is present, raised or moving.
 */
#include "engine/animation/animator.h"
#include "engine/particles/particle_system.h"
#include "game/common/characters/closeup_face.h"
#include "game/common/characters/conversation_closeup_actor.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/records/reward.h"
#include "game/common/records/reward_model_utility.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/heroes/ui/razeze_bio_populator.h"
#include "game/heroes/ui/razeze_maxed_attribute_populator.h"
#include "game/heroes/ui/razeze_power_breakdown_populator.h"
#include "game/inventory/ui/rewards/summary_reward_reveal_view_populator.h"
#include "tests/game/heroes/hero_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

// Gives the tests four heroes in different states: Mabel is hired and has a room, Otto is hired
// without one, Juniper has enough shards to be hired (12 of 10), and Wren has too few (4 of 10).
// The base class has to be set up before these heroes are received.
class HeroScreensTest : public WithInterface<HeroTest> {
protected:
    void SetUp() override {
        WithInterface<HeroTest>::SetUp();
        Receive(Having(mabel, {{"level", 3}, {"health", 60}}));
        Receive(Having(otto, {{"post_id", Value()}}));
        Receive(Having(juniper, {{"active", false}, {"shards", 12}, {"rank_shards_end", 10}}));
        Receive(Having(wren, {{"active", false}, {"shards", 4}, {"rank_shards_end", 10}}));
    }

    // Names a view that has no constant in PelloryViewConstants, on the modal layer.
    static ViewLayerPair Popup(const std::string& name) { return {"Heroes/" + name, "modal"}; }
};

TEST_F(HeroScreensTest, TheRosterHiresWhoIsReady) {
    // The screen must show the name of the hero's tier, and not the name "champion_04".
    ReceiveTables(R"({"hero": {"4": {"hero_type": 4, "name": "champion_04", "rarity": 3, "active": true}}})");
    Present(PelloryViewConstants::Instance().viewRazezeListDialog);
    player.SaveScreenshot("hero_roster");
    EXPECT_TRUE(player.SeesInCell("Juniper", "Say hello!"));
    // The headings are listed from top to bottom, as the scrolling goes down. The long scroll back
    // then brings Juniper into reach again.
    for (const char* heading : {"Roommates", "In your contacts", "No contact details", "Wren"})
        player.ScrollTo("Hero List", heading);
    player.Scroll("Hero List", -2000);

    player.Tap("Juniper");
    // While the call is under way Juniper cannot be tapped, so a second tap cannot send a second
    // hire.
    EXPECT_FALSE(player.CanTap("Juniper"));
    // After a refusal the hero must become tappable again, which the next attempt depends on.
    ExpectCall("game/hero/hire/", {{"hero_type", juniper}}).Refuse("Not today");
    player.WaitFor("Not today");
    player.Tap("Okay");
    player.Tap("Juniper");
    TakeCall("game/hero/hire/").Answer(ToJson(Having(juniper, {{"post_id", Value()}})));
    player.WaitFor("Meet Juniper!");
    player.PressBack();
    // Juniper was the only hero ready to be hired, so the heading goes when its last entry does.
    EXPECT_FALSE(player.Sees("Ready to meet you"));

    player.Tap("Information");
    player.SaveScreenshot("hero_help");
}

TEST_F(HeroScreensTest, TheCarouselOpensAtOneHeroAndLeadsToTheOthers) {
    Present(PelloryViewConstants::Instance().viewRazezeDetailListDialog, {mabel});
    player.Advance(2);
    EXPECT_TRUE(player.Sees("Mabel"));
    player.SaveScreenshot("hero_carousel");
    player.Scroll("Heroes", 500);
    player.Advance(2);
    EXPECT_TRUE(player.Sees("Otto"));
    // The items arrive while the page is open, and the page must follow. Each item counts for 100
    // here, so 9 of them show as 900.
    Receive(R"({"user_items": {"401": {"counter_unit_id": 401, "count": 9}}})");
    player.WaitFor("900 / 100");
    // Another view covers the carousel, and so hides it until the player goes back.
    Present(PelloryViewConstants::Instance().viewRazezeListDialog);
    player.PressBack();
    player.Advance(2);
    // The carousel must come back at Otto, where the player left it, and not at Mabel, with whom
    // it was opened.
    EXPECT_TRUE(player.CanTap("Bio") && player.Sees("Otto"));

    player.Tap("All Razezes");
    player.Settle();
    player.SaveScreenshot("hero_quick_pick");
    player.Tap("Wren");
    player.Advance(2);
    // The tap beside the picker closes it, so that Wren's page can be seen. Wren is not hired, and
    // so shows shards: 4 of 10.
    player.Tap("Outside");
    player.Advance(2);
    player.SaveScreenshot("hero_carousel_locked");
    EXPECT_TRUE(player.Sees("4 / 10"));
}

TEST_F(HeroScreensTest, ALinkShowsItsHeroAlsoWhenTheirPageLiesOpenBeneath) {
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    Present(views.viewRazezeDetailListDialog, {mabel});
    player.Advance(2);
    // Moves the open carousel on to Otto. The link to Mabel then has to turn the page, as merely
    // returning to the open view would show the wrong hero.
    player.Scroll("Heroes", 500);
    player.Advance(2);
    EXPECT_TRUE(player.Sees("Otto"));
    ViewPresentorUtility::PresentView(RewardModelUtility::BuildRewardDetailArgs(
        RewardType::HERO_SHARD, mabel, /*amount=*/{}, /*showOwnedCount=*/true, &views.viewRewardDetailPopup));
    player.WaitFor("Who's Mabel?");
    player.Tap("Who's Mabel?");
    player.Advance(2);
    EXPECT_TRUE(player.CanTap("Bio") && player.Sees("Mabel"));

    // Now the list lies over the carousel that is already open. Choosing Mabel there must bring
    // the page to the front, and going back must lead to the list again.
    Present(views.viewRazezeListDialog);
    player.ScrollTo("Hero List", "Mabel");
    player.Tap("Mabel");
    player.Advance(2);
    EXPECT_TRUE(player.CanTap("Bio"));
    player.PressBack();
    player.Settle();
    EXPECT_TRUE(player.SeesView("Heroes/RazezeListDialog"));
}

TEST_F(HeroScreensTest, SomebodyNewCanBeMetAtOnce) {
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    // The list and the carousel are both open beneath the reward, so that "Meet Them" has to find
    // its way back to the list.
    Present(views.viewRazezeListDialog);
    Present(views.viewRazezeDetailListDialog, {mabel});
    // The reward is only shown here and not credited, so the stored shards decide: Wren stays at 4
    // of 10 and gets "Continue", while Juniper can be met.
    for (const auto& [hero, isNew] : {std::pair{wren, false}, {juniper, true}}) {
        const std::vector<Ref<Reward>> rewards{New<Reward>(RewardType::HERO_SHARD, hero, 10)};
        // The view does not close itself: it is handed this function and is dismissed by its hash.
        const auto close = [](const Handle<ViewController>& view) {
            ViewManager::Instance().DismissView(view->viewHash);
        };
        Present(views.viewSummaryRewardReveal, SummaryRewardRevealViewPopulator::GetViewArgs(rewards, close));
        player.SaveScreenshot("hero_won");
        EXPECT_EQ(player.CanTap("Meet Them"), isNew);
        player.Tap(isNew ? "Meet Them" : "Continue");
        player.Settle();
    }
    EXPECT_TRUE(player.CanTap("Juniper")) << "the list lay open beneath";
}

TEST_F(HeroScreensTest, EveryHeroIsOnStageHoweverFastThePlayerScrolls) {
    const auto carousel = Present(PelloryViewConstants::Instance().viewRazezeDetailListDialog, {juniper});
    constexpr Vector2 left{100, 900};
    constexpr Vector2 right{650, 900};
    // A mix of turns, with reversals, at a tenth of a second each, so that a new fling begins
    // before the last page has come to rest.
    for (const bool isNext : {true, true, true, false, false, true, false, false, false}) {
        player.input.Fling(isNext ? right : left, isNext ? left : right);
        player.Advance(0.1);
    }
    for (int page = 0; page < 4; ++page) {
        player.Advance(2);
        // Counts the actors in the whole carousel. None would mean that a page lost its hero, and
        // two that an old one was left behind.
        EXPECT_EQ(carousel->Node().GetComponentsInChildren<ConversationCloseupActor>().size(), 1) << page;
        player.Scroll("Heroes", 500);
    }
}

TEST_F(HeroScreensTest, TheBearStandsHigherExceptInTheLevelUpView) {
    constexpr int bear = 21;
    // The bear needs a tier with a maximum level above 1, a rank and a level curve, or there would
    // be no level to improve. It borrows Otto's model.
    ReceiveTables(R"({
        "hero": {"21": {"hero_type": 21, "active": true, "style": {"reward_character_asset": "Heroes/Otto/Closeup"}}},
        "hero_tiers": {"21": {"1": {"hero_type": 21, "hero_tier": 1, "name": "Bear", "max_level": 5, "level_curve_id": 1, "active": true}}},
        "hero_ranks": {"21": {"1": {"hero_type": 21, "hero_rank": 1, "active": true}}}})");
    Receive(Having(bear));
    const auto carousel = Present(PelloryViewConstants::Instance().viewRazezeDetailListDialog, {bear});
    // Multiplies by the parent's scale, so that the height can be compared even when the stage is
    // scaled. The actor is looked up on each call instead of being kept from before the view
    // changed.
    const auto height = [&] {
        const SceneNode& actor = carousel->Node().GetComponentInChildren<ConversationCloseupActor>()->Node();
        return actor.LocalPosition().y * actor.Parent()->LocalScale().y;
    };
    player.Advance(2);
    EXPECT_NEAR(height(), 150, 1);
    player.Tap("Improve Level");
    player.Advance(1);
    EXPECT_NEAR(height(), 0, 1);
    player.Tap("Back");
    EXPECT_NEAR(height(), 150, 5) << "the carousel may still be on its way";
}

TEST_F(HeroScreensTest, TheCarouselStepsAsideForTheLevelUpView) {
    Present(PelloryViewConstants::Instance().viewRazezeDetailListDialog, {otto});
    player.Advance(2);
    player.Tap("Improve Level");
    player.Advance(1);
    player.SaveScreenshot("hero_focus");
    // The carousel stays open behind the level-up view, but its buttons must not take taps meant
    // for that view.
    EXPECT_FALSE(player.CanTap("Destress"));
    player.Tap("Back");
    player.Advance(1);
    EXPECT_TRUE(player.CanTap("Bio"));
    player.Tap("Improve Talents");
    player.Advance(1);
    EXPECT_TRUE(player.Sees("+10.0%")) << "as the talent itself says";
    // The back key must do the same as the Back button did above: it closes the inner view first,
    // and a second press closes the carousel.
    player.PressBack();
    player.Advance(1);
    EXPECT_TRUE(player.CanTap("Bio"));
    player.PressBack();
    player.Settle();
    EXPECT_FALSE(player.SeesView("Heroes/RazezeDetailListDialog"));
}

TEST_F(HeroScreensTest, ALevelIsCelebratedOnStage) {
    const auto carousel = Present(PelloryViewConstants::Instance().viewRazezeDetailListDialog, {mabel});
    player.Advance(2);
    player.Tap("Improve Level");
    player.Advance(1);
    // The particle systems are collected before the level changes. Checking that none of them
    // plays yet shows that the celebration starts them.
    const auto sparks = carousel->Node().GetComponentsInChildren<ParticleSystem>();
    EXPECT_TRUE(std::ranges::none_of(sparks, &ParticleSystem::IsPlaying));
    // The setup left Mabel at level 3, so this message is a level gained. Half a second later the
    // celebration must still be running.
    Receive(Having(mabel, {{"level", 4}}));
    player.Advance(0.5);
    EXPECT_EQ(carousel->Node().GetComponentInChildren<Animator>()->StateName(), "Celebrate");
    EXPECT_TRUE(std::ranges::any_of(sparks, &ParticleSystem::IsPlaying));
    player.SaveScreenshot("hero_celebration");
}

TEST_F(HeroScreensTest, APageLeftDuringACelebrationComesBackAsLivelyAsBefore) {
    constexpr Vector2 left{100, 900};
    constexpr Vector2 right{650, 900};
    const auto carousel = Present(PelloryViewConstants::Instance().viewRazezeDetailListDialog, {mabel});
    player.Advance(2);
    // The level starts a celebration, and the fling leaves the page at once. Six seconds give it
    // time to end out of sight before the player returns.
    Receive(Having(mabel, {{"level", 4}}));
    player.input.Fling(right, left);
    player.Advance(6);
    player.input.Fling(left, right);
    player.Advance(2);
    const auto face = carousel->Node().GetComponentInChildren<CloseupFace>();
    // Takes the weights of all the face's shapes, so that a change in any one of them counts as
    // movement.
    const auto expression = [&] {
        std::vector<float> weights;
        for (int shape = 0; shape < face->BlendShapeCount(); ++shape)
            weights.push_back(face->BlendShapeWeight(shape));
        return weights;
    };
    const std::vector<float> expressionBefore = expression();
    // The moment of the next change is not known, so this waits up to 30 seconds and stops at the
    // first one. A face frozen since the celebration would keep the same weights throughout.
    for (int second = 0; second < 30 && expression() == expressionBefore; ++second)
        player.Advance(1);
    EXPECT_NE(expression(), expressionBefore);
}

TEST_F(HeroScreensTest, ThePopupsExplainAHero) {
    Present(Popup("RazezeBioPopup"), RazezeBioPopulator::BuildArgs(mabel, /*isPveHero=*/false));
    EXPECT_TRUE(player.Sees("Resident Painter"));
    player.SaveScreenshot("hero_bio");
    // Closes each popup before the next opens, so that a screenshot shows one alone.
    CloseAllViews();
    Present(
        Popup("RazezePowerBreakdownPopup"),
        RazezePowerBreakdownPopulator::BuildArgs(mabel, /*owned=*/true, /*isPveHero=*/false, /*tier=*/1, /*level=*/3));
    player.SaveScreenshot("hero_power");
    CloseAllViews();
    Present(Popup("RazezeMaxedAttributePopup"),
            RazezeMaxedAttributePopulator::BuildArgs(RazezeMaxedAttributeType::Star));
    EXPECT_TRUE(player.Sees("You've reached the max Star"));
    player.SaveScreenshot("hero_maxed");
}

TEST_F(HeroScreensTest, AStartingHeroIsChosenOnce) {
    ReceiveConfig(R"({"starting_hero_choices": [1, 4]})");
    Present(Popup("RazezeChoiceDialog"));
    EXPECT_FALSE(player.CanTap("Mabel")) << "who lives here already";
    player.Tap("Wren");
    player.SaveScreenshot("hero_choice");
    player.Tap("Welcome!");
    // The refusal must leave both the dialog and the choice in place: "Welcome!" is tapped again
    // without choosing Wren a second time, and the repeated call must still name Wren.
    TakeCall("game/hero/choose_starting_hero").Refuse("Not today");
    player.WaitFor("Not today");
    player.Tap("Okay");
    player.Tap("Welcome!");
    ExpectCall("game/hero/choose_starting_hero", {{"starting_hero_type", wren}}).Answer("{}");
    player.Settle();
    EXPECT_FALSE(player.SeesView("Heroes/RazezeChoiceDialog"));

    // Both choices are Mabel, who is already hired, so the dialog has nobody to offer and must say
    // so.
    ReceiveConfig(R"({"starting_hero_choices": [1, 1]})");
    Present(Popup("RazezeChoiceDialog"));
    EXPECT_TRUE(player.Sees("You already have both Razezes. Give each one a bedroom!")) << "nobody is left to choose";
}

TEST_F(HeroScreensTest, OneHeroCanBeShownAlone) {
    Present(PelloryViewConstants::Instance().viewRazezeDetailDialog, {wren});
    player.SaveScreenshot("hero_detail_locked");
    // Removes Wren's record while the page is open. The shards fall from 4 to 0, and the 10 needed
    // must still be known without the record.
    Receive(R"({"user_heroes": {"4": null}})");
    player.WaitFor("0 / 10");
    CloseAllViews();
    Present(PelloryViewConstants::Instance().viewRazezeDetailDialog, {juniper});
    // Once there are enough shards, the page tells the player where to meet the hero in place of
    // the count.
    EXPECT_TRUE(player.Sees("You can meet this Razeze! Open “Razezes” in the menu, and tap them there."));
    EXPECT_FALSE(player.Sees("12 / 10"));
    CloseAllViews();
    Present(PelloryViewConstants::Instance().viewRazezeDetailDialog, {mabel});
    player.SaveScreenshot("hero_detail");
    // Pairs each button with the view that it opens. Going back must leave the page usable, since
    // the next button is tapped on the same page.
    for (const auto& [control, view] : {std::pair{"Bio", "RazezeBioPopup"},
                                        {"Power", "RazezePowerBreakdownPopup"},
                                        {"Destress", "RazezeHealDialog"},
                                        {"Improve Level", "HeroLevelUp"},
                                        {"Improve Tier", "HeroTierUp"},
                                        {"Improve Talents", "HeroRankUp"}}) {
        player.Tap(control);
        player.WaitForView(std::string("Heroes/") + view);
        player.PressBack();
        player.Settle();
    }
}

TEST_F(HeroScreensTest, AHeroIsShownAtATierThatTheTablesLack) {
    // The tables have no tier 9, but the hero must still be listed, open and show the level
    // progress.
    Receive(Having(otto, {{"hero_tier", 9}}));
    Present(PelloryViewConstants::Instance().viewRazezeListDialog);
    player.ScrollTo("Hero List", "Otto");
    player.Tap("Otto");
    player.WaitFor("200 / 100");
    EXPECT_TRUE(player.Sees("Otto"));
}

TEST_F(HeroScreensTest, AHeroIsShownDespiteGapsInTheTables) {
    // Each entry takes something away: the tag is unknown, tier 1 lacks most of its fields, tier 2
    // is gone, and so are the levels of a skill. That skill is then shown at level 0 and can still
    // be opened.
    ReceiveTables(R"({"hero": {"2": {"hero_type": 2, "name": "Otto", "rarity": 1, "active": true, "tags": ["unheard"]}},
                      "hero_tiers": {"2": {"1": {"hero_type": 2, "hero_tier": 1, "name": "Otto"}, "2": null}},
                      "skill_levels": {"quick_step": {"1": null, "2": null, "3": null}}})");
    Present(PelloryViewConstants::Instance().viewRazezeDetailListDialog, {otto});
    player.WaitFor("Otto");
    player.Tap("Lv 0");
    player.WaitFor("Quick Step");
}

TEST_F(HeroScreensTest, AnUnknownHeroCostsOnlyWhatWouldShowThem) {
    constexpr int nobody = 99;
    const PelloryViewConstants& views = PelloryViewConstants::Instance();
    Present(Popup("RazezeBioPopup"), RazezeBioPopulator::BuildArgs(nobody, /*isPveHero=*/false));
    Present(
        Popup("RazezePowerBreakdownPopup"),
        RazezePowerBreakdownPopulator::BuildArgs(nobody, /*owned=*/true, /*isPveHero=*/false, /*tier=*/1, /*level=*/1));
    ViewManager::Instance().PresentView(views.viewRazezeDetailDialog, {nobody});
    player.Settle();
    CloseAllViews();
    // Some errors are expected here, and their number does not matter, but each must be about the
    // missing hero or the data missing for a widget. Taking them also empties the log for the rest
    // of the test.
    for (const std::string& error : log.TakeErrors())
        EXPECT_THAT(error, testing::ContainsRegex("Missing Hero|the widget data has no"));
    // The carousel has other heroes to show, so an unknown one must not keep it from opening.
    Present(views.viewRazezeDetailListDialog, {nobody});
    player.Advance(2);
    EXPECT_TRUE(player.Sees("Juniper"));
}

} // namespace
} // namespace Pellory
