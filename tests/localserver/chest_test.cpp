/*
 * Checks how crew chests are handed out, opened, cleared and improved by loyalty. Rewards are
 * granted straight into the server's state, then the client's calls are posted and the saved rows
 * read back. The fixture puts the player into crew 1 before each test, because sharing and loyalty
 * depend on membership. Chests are addressed by instance ids that count up from 1 in the order of
 * granting, so the order of the grants matters.
 */
#include "localserver/common/rewards.h"
#include "localserver/core/reward.h"
#include "tests/localserver/game_fixture.h"

namespace LocalServer {
namespace {

constexpr int fruitBasket = 1, picnic = 3, crewGifts = 1, hazel = 900'001;

class LocalServerChests : public LocalServerGame {
protected:
    void SetUp() override { server.JoinCrew(1, player.userId); }

    void Give(RewardType type, int id, int amount, int userId) {
        server.WithState([&](State& state) { Grant({state, userId}, {type, id, amount}); });
    }

    // Null entries are skipped, because a chest that is gone can still have its key in the
    // dictionary. Without any saved chests the default is an empty dictionary and the result is 0.
    int CountChests() {
        int count = 0;
        for (const auto& [id, chest] : server.Saved("user_clan_chests").AsOrDefault<DictionaryRef>())
            count += !chest.IsNull();
        return count;
    }

    bool IsRefused(std::string_view path, const DictionaryRef& parameters) {
        return Post("clan_reward/" + std::string(path), parameters).AsDictionary().Contains("exception");
    }
};

TEST_F(LocalServerChests, ASharedChestGoesToAllAndALimitedKindOnlyAsFarAsThereIsRoom) {
    const TestPlayer mate = server.CreatePlayer();
    server.JoinCrew(1, mate.userId);
    Give(RewardType::CrewmatesClanChest, fruitBasket, 1, player.userId);
    EXPECT_EQ(CountChests(), 0);
    EXPECT_EQ(server.Saved("user_clan_chests.1.thanks_username", mate.userId), Value("Player1"));
    EXPECT_TRUE(server.Saved("user_clan_chests", hazel).IsNull()) << "neighbours would only pile them up";
    // The mate already holds the fruit basket from the player's grant, so five more make 6. The
    // player, who got nothing from that first grant, takes in just 3 of the 5.
    Give(RewardType::SharedClanChest, picnic, 5, mate.userId);
    EXPECT_EQ(CountChests(), 3);
    EXPECT_EQ(server.Saved("user_clan_chests", mate.userId).AsDictionary().Count(), 6) << "whoever pays gets them all";
}

TEST_F(LocalServerChests, ChestsAreOpenedOnceAndTogetherOnlyAsTheClientSawThem) {
    Give(RewardType::ClanChest, fruitBasket, 2, player.userId);
    const DictionaryRef first{{"instance_id", 1}, {"with_mail_receipt", false}, {"clear_on_open", false}};
    EXPECT_TRUE(IsRefused("clear_user_clan_chest/", {{"instance_id", 1}})) << "while it is closed";
    const Value rewards = Post("clan_reward/open_user_clan_chest/", first).Get("collected_rewards");
    EXPECT_EQ(rewards.AsList().Count(), 3);
    // Sending the same call again must give the same rewards from the saved chest, not draw or pay
    // out new ones.
    EXPECT_EQ(Post("clan_reward/open_user_clan_chest/", first).Get("collected_rewards"), rewards)
        << "the answer was lost";
    EXPECT_EQ(server.Saved("user_clan_chest_reward_stats.keys"), Value(2));

    // The hash doesn't match the chests that the player has, so the server refuses to open them
    // together. Chest 2 therefore stays closed, and the clearing below removes just chest 1.
    const DictionaryRef all{
        {"clan_chest_group_id", crewGifts}, {"hashed_instance_ids", "stale"}, {"with_mail_receipt", false}};
    EXPECT_TRUE(IsRefused("collect_all_user_clan_chest/", all));
    EXPECT_FALSE(IsRefused("clear_all_user_clan_chest/", {{"clan_chest_group_id", crewGifts}}));
    EXPECT_EQ(CountChests(), 1) << "the one that is still closed";

    Post("auth/create_user/",
         {{"client_secret", server.ClientSecret()}, {"client_information", R"({"udid": "test-device-1"})"}});
    // This count includes null entries, unlike CountChests. A result of 1 means that signing in
    // again has left no trace of the cleared chest.
    EXPECT_EQ(server.Saved("user_clan_chests").AsDictionary().Count(), 1) << "a new client knows no other";
}

TEST_F(LocalServerChests, AHigherChestLevelMakesThemFuller) {
    constexpr int count = 50, averageOfFirstLevel = 200;
    const auto snacks = [&] { return server.Saved("resources.2.amount").As<int64_t>(); };
    const int64_t before = snacks();
    Give(RewardType::ClanChestExperience, 1, 2000, player.userId);
    Give(RewardType::ClanChest, fruitBasket, count, player.userId);
    for (int id = 1; id <= count; ++id)
        Post("clan_reward/open_user_clan_chest/", {{"instance_id", id}, {"clear_on_open", true}});
    // The division drops the remainder, so the 50 chests must bring at least 50 * 241 = 12050
    // snacks to pass.
    EXPECT_GT((snacks() - before) / count, averageOfFirstLevel + 40);
}

TEST_F(LocalServerChests, LoyaltyBelongsToTheCrewAndKeysToTheMember) {
    Give(RewardType::ClanChestExperience, 1, 60, player.userId);
    Give(RewardType::ClanChestKeys, 1, 23, player.userId);
    // The experience was granted to the player alone, yet Hazel has the same level, as the crew
    // shares it. Of the player's 23 keys 3 remain, so 20 have been used up.
    EXPECT_EQ(server.Saved("user_clan_chest_reward_stats.level"), Value(2));
    EXPECT_EQ(server.Saved("user_clan_chest_reward_stats.level", 900001), Value(2));
    EXPECT_EQ(server.Saved("user_clan_chest_reward_stats.keys"), Value(3));
    EXPECT_EQ(CountChests(), 2) << "loyalty gifts";
    EXPECT_EQ(Post("clan_reward/get_group_clan_chest_reward_stats/", {{"group_id", 1}}).Get("level"), Value(2));
    Post("group/leave_group/", {{"group_id", 1}});
    EXPECT_TRUE(server.Saved("user_clan_chest_reward_stats").IsNull());
    Give(RewardType::ClanChest, fruitBasket, 1, player.userId);
    // The two loyalty gifts have the ids 1 and 2, so the new basket is number 3.
    const Value found = Post("clan_reward/open_user_clan_chest/", {{"instance_id", 3}, {"clear_on_open", false}});
    EXPECT_EQ(found.Get("collected_rewards").AsList().Count(), 1) << "without the loyalty";

    server.SetLivingRoom(2, player.userId);
    for (const bool isInCrew : {false, true}) {
        if (isInCrew)
            server.FoundCrew(player);
        // Read again in each round and after the crew is founded, so that only the refused
        // purchase could make a difference.
        const int64_t coins = server.Saved("resources.1.amount").As<int64_t>();
        const Value answer =
            Post("purchase/buy_local_store_product/", {{"product_id", "pellory.fruit_baskets"}, {"product_count", 1}});
        EXPECT_FALSE(answer.Get("exception").IsNull()) << isInCrew;
        EXPECT_EQ(server.Saved("resources.1.amount").As<int64_t>(), coins) << isInCrew;
    }
}

} // namespace
} // namespace LocalServer
