/*
 * Tests how rewards come out of a chest, from its drop through the single steps to the summary.
 * Reveal starts a sequence through RewardService and counts how often its completion callback
 * runs, while Tap skips or closes whatever is shown at the moment. Time passes only through the
 * player's Advance and wait calls, so the durations have to fit the animations. The last fixture
 * repeats reveals with views that have nothing to animate.
 */
#include "engine/scene/scene_manager.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/reward_service.h"
#include "game/inventory/scene/multi_reward_card_animator.h"
#include "game/inventory/scene/reward_box_controller.h"
#include "game/inventory/ui/rewards/reward_reveal_factories.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using enum RewardType;
using Rewards = std::vector<Ref<Reward>>;
using testing::Contains;
using testing::HasSubstr;

class ChestRevealTest : public JourneyTest {
protected:
    // The counter is reset, so completions refers only to the latest reveal. The short advance
    // lets the sequence begin before the test looks at it.
    void Reveal(const Rewards& rewards, const std::string& chest = {}) {
        completions = 0;
        const auto context = New<SequentialRewardRevealContext>(DictionaryRef{{"chest_asset", chest}}, nullptr);
        RewardService::RevealRewards(rewards, RewardRevealType::CHEST_OPENING, context, [this] { ++completions; });
        player.Advance(0.15);
    }
    // Lets time pass in small steps until the input accepts a tap at this point. Without this, a
    // tap could be lost and the steps of a test would no longer match those of the reveal.
    void Tap() {
        constexpr Vector2 point{375, 330};
        while (player.input.IsTapIgnored(point))
            player.Advance(0.05);
        player.input.Tap(point);
    }

    static std::vector<Handle<RewardBoxController>> Chests() {
        return SceneManager::FindComponents<RewardBoxController>();
    }
    static float HeightOfChest() { return Chests().at(0)->Node().Parent()->LocalPosition().y; }

    int completions = 0;
};

TEST_F(ChestRevealTest, TheChestDropsAndEachTapSkipsAStep) {
    Reveal({New<Reward>(PREMIUM, 1, 50)});
    EXPECT_GT(HeightOfChest(), 0);
    // The first tap only ends the drop: the chest jumps from above 0 to below -400 and is still
    // closed. The second tap opens it.
    Tap();
    EXPECT_LT(HeightOfChest(), -400);
    EXPECT_FALSE(player.Sees("Gems"));
    Tap();
    EXPECT_TRUE(player.Sees("Gems") && player.Sees("×50"));
    Tap();
    Tap();
    // The last tap starts the closing, and the callback runs only after that, within the next
    // second.
    EXPECT_EQ(completions, 0);
    player.Advance(1);
    EXPECT_EQ(completions, 1);
    EXPECT_FALSE(ViewManager::Instance().HasBlockingViews());

    // This chest opens only after a tap. Then the reward appears without another tap.
    Reveal({New<Reward>(PREMIUM, 1, 50)});
    player.Advance(5);
    EXPECT_FALSE(player.Sees("Gems"));
    Tap();
    player.Advance(0.4);
    EXPECT_FALSE(player.Sees("Gems"));
    player.Advance(0.7);
    EXPECT_TRUE(player.Sees("Gems"));
    // The back button ends the reveal as well, and it must report completion exactly once, like a
    // tap.
    player.PressBack();
    EXPECT_EQ(completions, 1);
}

TEST_F(ChestRevealTest, LaterStepsOpenByThemselvesAndTheSummaryIsLast) {
    Reveal({New<Reward>(RESOURCE, 1, 9), New<Reward>(EQUIPMENT, 2001, 1), New<Reward>(PREMIUM, 1, 5)});
    // The number counts the rewards that are left, the shown one included: 3, 2, 1. None of the
    // later steps needs a tap to open, and one chest serves them all.
    for (const auto& [number, text] : {std::pair{"3", "Coins"}, {"2", "Single Bed"}, {"1", "Gems"}}) {
        player.WaitFor(text);
        player.Advance(2);
        EXPECT_TRUE(player.Sees(number)) << text;
        EXPECT_EQ(Chests().size(), 1) << text;
        Tap();
        player.Advance(0.3);
    }
    player.WaitFor("You Got");
    player.Tap("Continue");
    EXPECT_EQ(completions, 1);
}

TEST_F(ChestRevealTest, ADozenCardsKeepTheirPlacesWhileADetailCoversThem) {
    Rewards rewards;
    // The id of each item is also its amount, so every card has a text of its own, such as "×104",
    // by which it can be found.
    for (const int id : {101, 102, 103, 104, 105, 106, 201, 202, 203, 301, 302, 504})
        rewards.push_back(New<Reward>(ITEM, id, id));
    Reveal(rewards);
    player.Advance(5);
    player.SaveScreenshot("reveal_dozen");
    for (const Ref<Reward>& reward : rewards)
        EXPECT_TRUE(player.CanTap(Format("×{0}", reward->rewardId))) << reward->rewardId;

    player.Tap("×104");
    player.WaitForView("Inventory/RewardDetailPopup");
    player.Tap("Close");
    // The last card can be tapped again, so the cards are back in their places after the popup
    // closes.
    EXPECT_TRUE(player.CanTap("×504"));
    EXPECT_EQ(Chests().size(), 1);
    EXPECT_EQ(SceneManager::FindComponents<MultiRewardCardAnimator>().size(), rewards.size());
    Tap();
    player.Advance(0.5);
    EXPECT_EQ(completions, 1);
}

TEST_F(ChestRevealTest, ShardsAreCountedTowardsWhatTheHeroNeedsNext) {
    struct Case {
        const char* hero;
        int amount;
        std::vector<std::string> texts;
    };
    // The hero's shards already include the reward: 7 shards with 3 just won show "7/10", not
    // "10/10". For a hired hero, the count starts at the current rank: 25 - 10 = 15 of 30 - 10 =
    // 20. At the highest rank there is no end, so only 75 - 70 = 5 is shown.
    const Case cases[] = {
        {"null", 3, {"Wren Pops", "x3", "3/10"}},
        {R"({"unlocked": true, "shards": 7, "rank_shards_end": 10})", 3, {"x3", "7/10"}},
        // In the next two cases, the player has enough shards to hire the hero.
        {"null", 10, {"Club Champion"}},
        {R"({"unlocked": true, "shards": 10, "rank_shards_end": 10})", 6, {"Club Champion"}},
        // In the last two cases, the player already has the hero. In the very last one, the hero has the highest rank.
        {R"({"active": true, "hero_tier": 1, "hero_rank": 1, "level": 1, "shards": 25, "rank_shards_start": 10,
             "rank_shards_end": 30})",
         10,
         {"x10", "15/20"}},
        {R"({"active": true, "hero_tier": 1, "hero_rank": 3, "level": 1, "shards": 75, "rank_shards_start": 70})",
         2,
         {"x2", "5"}},
    };
    int version = 0;
    for (const Case& each : cases) {
        SCOPED_TRACE(each.hero);
        Value hero = Json::Parse(each.hero);
        if (!hero.IsNull()) {
            hero.AsDictionary()["hero_type"] = 4;
            // The version grows from case to case, so that each hero counts as newer than the one
            // before.
            hero.AsDictionary()["row_version"] = ++version;
        }
        Receive(Json::Write(DictionaryRef{{"user_heroes", DictionaryRef{{"4", hero}}}}));
        Reveal({New<Reward>(HERO_SHARD, 4, each.amount)});
        Tap();
        // This is long enough for the whole animation to finish without another tap. The second
        // pass below cuts it short after 1.2 seconds.
        player.Advance(12);
        for (const std::string& text : each.texts)
            EXPECT_TRUE(player.Sees(text)) << text;
        Tap();
        player.Advance(0.5);
        EXPECT_EQ(completions, 1);

        // If the player skips the animation, the result is the same.
        Reveal({New<Reward>(HERO_SHARD, 4, each.amount)});
        Tap();
        player.Advance(1.2);
        Tap();
        player.Advance(0.2);
        for (const std::string& text : each.texts)
            EXPECT_TRUE(player.Sees(text)) << text;
        Tap();
        player.Advance(0.5);
        EXPECT_EQ(completions, 1);
    }
}

TEST_F(ChestRevealTest, WhatTheTablesLackHoldsUpNothingAndManyKindsTakeTwoSteps) {
    // The tables have no such chest. With nothing else to show, the reveal completes at once and
    // without a tap.
    Rewards rewards{New<Reward>(CLAN_CHEST, 999, 1)};
    Reveal(rewards);
    EXPECT_EQ(completions, 1);
    for (const int id : {101, 102, 103, 104, 105, 106, 201, 202, 203, 301, 302, 501, 504})
        rewards.push_back(New<Reward>(ITEM, id, id));
    // One step has room for twelve cards. The unknown chest takes none, so the thirteenth item,
    // 504, has to wait for the second step.
    Reveal(rewards);
    player.Advance(5);
    EXPECT_TRUE(player.CanTap("×101") && player.CanTap("×501"));
    EXPECT_FALSE(player.Sees("×504"));
    Tap();
    player.WaitFor("×504");
    player.Advance(5);
    Tap();
    player.WaitFor("You Got");
    EXPECT_THAT(log.TakeErrors(), Contains(HasSubstr("There is nothing to show for reward CLAN_CHEST 999.")));
}

TEST_F(ChestRevealTest, AStepThatTheTablesNoLongerKnowIsPassedOver) {
    // The hero's rank is removed from the tables, so the step with the shards cannot be shown. The
    // gems and the summary must still follow.
    ReceiveTables(R"({"hero_ranks": {"4": {"1": null}}})");
    Reveal({New<Reward>(HERO_SHARD, 4, 3), New<Reward>(PREMIUM, 1, 5)});
    Tap();
    Tap();
    Tap();
    player.WaitFor("You Got");
    EXPECT_THAT(log.TakeErrors(), Contains(HasSubstr("There is nothing to reveal")));
    player.Tap("Continue");
    EXPECT_EQ(completions, 1);
}

/// Tests reveals with empty nodes in place of the chest, the card and the hero. A reveal usually waits for the
/// animations of these views, and must go on if there are none.
class BareChestRevealTest : public ChestRevealTest {
protected:
    // The files are written in the constructor, before the test starts a reveal that loads these
    // views.
    BareChestRevealTest() {
        WriteData("views/inventory/reveals/furniture_chest.xml",
                  R"(<Node address="Core/Unboxing/Boxes/Prefab/Furniture/FurniBox_T1"/>)");
        WriteData("views/inventory/cards/common.xml", "<Node/>");
        WriteData("views/heroes/wren/closeup.xml", "<Node/>");
    }
};

TEST_F(BareChestRevealTest, ARevealGoesOnWithoutWhatCannotBeLoaded) {
    // The asset of this chest cannot be loaded. The error is logged, and the gems appear without a
    // tap, since there is no chest to open.
    Reveal({New<Reward>(PREMIUM, 1, 50)}, "Chests/Oak");
    player.Advance(1.5);
    EXPECT_TRUE(player.Sees("Gems"));
    EXPECT_THAT(log.TakeErrors(), Contains(HasSubstr("problem loading reward box from: Chests/Oak")));
    Tap();
    player.Advance(0.5);
    EXPECT_EQ(completions, 1);

    Reveal({New<Reward>(ITEM, 101, 2), New<Reward>(ITEM, 102, 3)});
    player.Advance(4);
    EXPECT_TRUE(player.Sees("×2") && player.Sees("×3"));
    Tap();
    player.Advance(0.5);
    EXPECT_EQ(completions, 1);

    // Ten shards are enough to hire the hero, so this goes through the longest scene with nothing
    // in it to wait for.
    Reveal({New<Reward>(HERO_SHARD, 4, 10)});
    player.Advance(8);
    EXPECT_TRUE(player.Sees("Club Champion"));
    Tap();
    player.Advance(0.5);
    EXPECT_EQ(completions, 1);
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
