/*
 * Tests how gift chests reach the player: as toasts and badges, as cells of the chest dialog and
 * as details of a reward. Each test receives chests and level data as the server would send them,
 * then reads a badge or taps through the dialog and answers its calls. Chest kind 99 is the one
 * that the tables lack, and several tests use it to see what happens without a definition.
 */
#include "game/common/rewards/reward_service.h"
#include "game/events/model/clanchests/clan_chest_badge_data_source.h"
#include "tests/game/groups/social_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

class ChestScreensTest : public WithInterface<SocialTest> {};

TEST_F(ChestScreensTest, EachNewChestCausesOneToastWithTheSendersName) {
    StartToasts(ToastType::ClanChestReceivedThanks);
    const auto badge = StartBadge<ClanChestBadgeDataSource>();
    // The name contains markup, which must reach the toast as plain text. The second chest is of
    // kind 99, so it gets neither a toast nor a place in the badge's count.
    Receive(
        R"({"user_clan_chests": {"1": {"instance_id": 1, "clan_chest_id": 1, "receive_date": 5, "thanks_username": "<b>Ann"},
                                     "2": {"instance_id": 2, "clan_chest_id": 99, "receive_date": 5, "thanks_username": "Bo"}}})");
    ASSERT_EQ(toasts.size(), 1) << "the tables lack the second";
    EXPECT_EQ(TakeToasts(), std::vector<std::string>{"You received a Fruit Basket from <b>Ann."});
    EXPECT_EQ(badge->GetCount(), 1);
    // The same instance arrives again, collected and with another name. Toasts go by new
    // instances, so this causes none, while the badge drops it.
    Receive(
        R"({"user_clan_chests": {"1": {"instance_id": 1, "clan_chest_id": 1, "receive_date": 5, "thanks_username": "Ann",
                                           "collected": true}}})");
    EXPECT_TRUE(toasts.empty());
    EXPECT_EQ(badge->GetCount(), 0);
}

TEST_F(ChestScreensTest, TheHighestLevelHasAFullBarAndOpeningAllNeedsALivingRoom) {
    Join(5, member);
    // Level 6 is the highest, so the bar shows "MAX" and no amount that is still missing.
    Receive(R"({"user_clan_chest_reward_stats": {"group_id": 5, "level": 6, "experience": 900, "keys": 7},
                "user_clan_chests": {"1": {"instance_id": 1, "clan_chest_id": 1}, "2": {"instance_id": 2, "clan_chest_id": 2}}})");
    Present({"Events/ClanChestDialog", "dialog"});
    EXPECT_TRUE(player.Sees("MAX"));
    player.Tap("Open All");
    player.WaitFor("Upgrade living room to level 2 to open all!");
    // The hint takes the place of the call. Had the tap also sent the request, it would be among
    // the untaken calls.
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains("game/clan_reward/collect_all_user_clan_chest/")));

    player.Tap("Open Loyalty Gift");
    // The loyalty gift is cleared as it is opened and leaves a mail receipt. The ordinary chest
    // below sends false for both, so it stays in the list as collected until it is cleared.
    ExpectCall("game/clan_reward/open_user_clan_chest/",
               {{"instance_id", 2}, {"with_mail_receipt", true}, {"clear_on_open", true}})
        .Answer(R"({"user_clan_chests": {"2": null}})");
    player.Settle();
    EXPECT_FALSE(player.Sees("Open Loyalty Gift"));
    player.TapInCell("Fruit Basket", "Open");
    ExpectCall("game/clan_reward/open_user_clan_chest/",
               {{"instance_id", 1}, {"with_mail_receipt", false}, {"clear_on_open", false}})
        .Answer(R"({"user_clan_chests": {"1": {"instance_id": 1, "clan_chest_id": 1, "collected": true}}})");
    player.WaitFor("Clear All");
    EXPECT_FALSE(player.Sees("Clear")) << "since nothing was in it";
}

TEST_F(ChestScreensTest, EveryButtonStillWorksOnceThePlayerHasLeftTheCrew) {
    Join(5, member);
    Receive(R"({"user_clan_chest_reward_stats": {"group_id": 5, "level": 6, "experience": 900, "keys": 7},
                "user_clan_chests": {"2": {"instance_id": 2, "clan_chest_id": 2}}})");
    Present({"Events/ClanChestDialog", "dialog"});
    // The group and the level data vanish while the dialog is open, but the chest remains. The
    // buttons must therefore work without either of them.
    Receive(R"({"group_info": null, "user_clan_chest_reward_stats": null})");
    player.Settle();
    EXPECT_TRUE(player.Sees("Find a Crew"));
    player.SaveScreenshot("chests_after_leaving");
    player.Tap("Open Loyalty Gift");
    TakeCall("game/clan_reward/open_user_clan_chest/").Answer(R"({"user_clan_chests": {"2": null}})");
    player.Settle();
    player.Tap("About Loyalty");
    player.WaitForView("Events/LoyaltyGiftPopup");
}

TEST_F(ChestScreensTest, RewardsForCrewmatesAreNotShown) {
    // Both chests are of kind 1 and one is collected. Only the other counts as owned, hence the 1
    // in the cases below.
    Receive(R"({"user_clan_chest_reward_stats": {"experience": 30, "keys": 7},
                "user_clan_chests": {"1": {"clan_chest_id": 1}, "2": {"clan_chest_id": 1, "collected": true}}})");
    struct Case {
        RewardType type;
        int id;
        bool isShown;
        RewardSortKey sortKey;
        int owned;
    };
    using enum RewardType;
    // Sort keys compare the type first, so keys (6) differ from experience (7) and chests (8) at
    // once. The second number is 1 for the known chest and 0 for kind 99. The two shared types are
    // hidden whether or not their chest is known.
    for (const Case& expected :
         {Case{CLAN_CHEST_KEYS, 1, true, {6, INT32_MAX}, 7}, Case{CLAN_CHEST_EXPERIENCE, 1, true, {7, INT32_MAX}, 30},
          Case{CLAN_CHEST, 1, true, {8, 1}, 1}, Case{SENDER_AND_CLAN_SHARED_CLAN_CHEST, 1, false, {8, 1}, 1},
          Case{CLAN_ONLY_SHARED_CLAN_CHEST, 99, false, {8, 0}, 0}}) {
        SCOPED_TRACE(EnumName(expected.type));
        const IRewardDetailFactory& factory = RewardService::GetRewardTypeDetailFactory(expected.type);
        EXPECT_EQ(factory.ShouldDisplayReward(expected.id), expected.isShown);
        EXPECT_EQ(factory.GetSortKey(expected.id), expected.sortKey);
        EXPECT_EQ(factory.GetOwnedAmount(expected.id, 0), expected.owned);
        EXPECT_EQ(factory.GetDetail(expected.id).has_value(), expected.id != 99);
    }
}

TEST_F(ChestScreensTest, AChestAppearsWithItsDefinitionAndARefusalIsShown) {
    Receive(R"({"user_clan_chests": {"7": {"instance_id": 7, "clan_chest_id": 99}}})");
    Present({"Events/ClanChestDialog", "dialog"});
    // The chest is owned but has no definition, so no cell is shown for it. The tables that arrive
    // next make it appear without reopening the dialog.
    EXPECT_FALSE(player.Sees("Open"));
    ReceiveTables(R"({"clan_chests": {"99": {"id": 99, "name": "Pumpkin Pie", "clan_chest_group_id": 1}}})");
    player.Settle();
    player.TapInCell("Pumpkin Pie", "Open");
    TakeCall("game/clan_reward/open_user_clan_chest/").Refuse("Too late");
    player.WaitFor("Too late");
}

} // namespace
} // namespace Pellory
