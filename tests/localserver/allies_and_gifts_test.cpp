/*
 * Tests hiring allies and sending gifts by posting requests as the player, while neighbours act
 * through `server.Perform`. Answers are checked together with the saved state, so that a reply
 * can't claim something that wasn't stored. Amounts are mostly compared with values read
 * beforehand, which makes the order of reading and acting important.
 */
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

constexpr int hazel = 900'001, willow = 900'002, basil = 900'005;

class LocalServerAllies : public LocalServerGame {
protected:
    LocalServerAllies() { server.SetLivingRoom(3); }

    Value Call(std::string_view name, const DictionaryRef& parameters) {
        return Post("ally/" + std::string(name), parameters);
    }
    // The expected cost is the price that the buyer has seen. The server refuses the purchase if
    // the price is now different.
    Value Hire(int userId, int heroType, int64_t expectedCost) {
        return Call("buy_ally/", {{"ally_user_id", userId}, {"ally_id", heroType}, {"expected_cost", expectedCost}});
    }
    int64_t Snacks() { return server.Saved("resources.2.amount").As<int64_t>(); }
};

TEST_F(LocalServerAllies, AreHiredAtThePriceThatWasShownAndCanBeDropped) {
    const ListRef found = Call("search_allies_by_username/", {{"ally_username", "willow"}}).Get("allies").AsList();
    ASSERT_EQ(found.Count(), 3);
    // Both are read before any purchase, as the later checks calculate from them.
    const int64_t cost = found[0].Get("cost").As<int64_t>(), snacks = Snacks();
    // One snack below the price is enough for a refusal. The answer brings the current price, so
    // that a client can show it and ask again.
    const Value changed = Hire(willow, 1, cost - 1);
    EXPECT_EQ(changed.Get("code"), "ally_price_mismatch");
    EXPECT_EQ(changed.Get("data").Get("updated_ally").Get("cost"), cost);

    const Value hired = Hire(willow, 1, cost);
    EXPECT_EQ(hired.Get("updated_ally").Get("owner").Get("user_id"), 1);
    EXPECT_EQ(hired.Get("updated_ally").Get("previous_cost"), cost);
    // Each hire raises the price for the next buyer, while `previous_cost` keeps what was paid.
    EXPECT_GT(hired.Get("updated_ally").Get("cost").As<int64_t>(), cost);
    EXPECT_EQ(hired.Get("ally_stats_info").Get("count"), 1);
    // Exactly one price is gone, so the refused attempt has cost nothing.
    EXPECT_EQ(Snacks(), snacks - cost);
    EXPECT_THAT(Hire(willow, 2, 1000).ToString(), HasSubstr("can't have more allies"));

    const DictionaryRef ally{{"ally_user_id", willow}, {"ally_id", 1}};
    // Dropping an ally pays back half, rounded down: 500 for a cost of 1000, or 500 for 1001.
    EXPECT_EQ(Call("get_drop_ally_refund/", ally).Get("amount"), cost / 2);
    EXPECT_EQ(Call("drop_ally/", ally).Get("ally_stats_info").Get("count"), 0);
    EXPECT_EQ(Snacks(), snacks - cost + cost / 2);
    server.ChangePlayer(R"({"resources": {"2": {"amount": 1}}})");
    EXPECT_EQ(Hire(willow, 1, 1000).Get("code"), "insufficient_resources");
}

TEST_F(LocalServerAllies, EarnForWhoeverOffersOrLosesThem) {
    const auto hire = [&](int buyer, int userId) {
        server.Perform(buyer, "game/ally/buy_ally/",
                       {{"ally_user_id", userId}, {"ally_id", 1}, {"expected_cost", 1000}});
    };
    // Hazel hires the player's own hero. The player's share waits among the unlootable resources
    // until it is collected.
    hire(hazel, 1);
    const int64_t share = server.Saved("unlootable_resources.2").As<int64_t>(), snacks = Snacks();
    EXPECT_GT(share, 0);
    const Value collected = Post("resource/collect_unlootable_resources/", {});
    EXPECT_EQ(collected.Get("unlootable_resources").Get("2"), 0);
    EXPECT_EQ(Snacks(), snacks + share);

    Hire(willow, 1, 1000);
    // Basil hires Willow away from the player, who loses the ally but is paid a share for it.
    hire(basil, willow);
    EXPECT_EQ(server.Saved("ally_stats_info.count"), 0);
    EXPECT_GT(server.Saved("unlootable_resources.2").As<int>(), 0);
    const Value notices = Post("poll/notices/", {{"notices_last_id_map", "{}"}}).Get("notices_map").Get("2");
    // One notice is from Hazel's hire and one from Basil's. The later one comes second.
    ASSERT_EQ(notices.AsList().Count(), 2);
    EXPECT_EQ(notices.AsList()[1].Get("type"), 4);
    EXPECT_EQ(notices.AsList()[1].Get("data").Get("owner_username"), "Basil");
}

class LocalServerGifts : public LocalServerGame {
protected:
    LocalServerGifts() { server.SetLivingRoom(3); }

    void GiveItems(int from) {
        server.Perform(from, "game/gift/send_gift_request/",
                       {{"to_user_id", 1}, {"reward_type", 3}, {"reward_id", 101}, {"amount", 2}, {"message", "Hi"}});
    }
    // Gifts are numbered from 1 in the order in which they were sent.
    Value Accept(int id) { return Post("gift/accept_gifts/", {{"gift_ids", ListRef{id}}}); }
    Value ItemCount(int userId = 1) { return server.Saved("user_items.101.count", userId); }
};

TEST_F(LocalServerGifts, FurnitureKeepsItsProgression) {
    const DictionaryRef gift{{"to_user_id", 1}, {"reward_type", 4},         {"reward_id", 2002},
                             {"amount", 1},     {"reward_instance_id", 16}, {"message", ""}};
    server.Perform(basil, "game/gift/send_gift_request/", gift);
    // The piece leaves the sender when the gift is sent, not when it is accepted, so it can't be
    // given away twice.
    EXPECT_TRUE(server.Saved("user_equipment_instances.16", basil).IsNull());
    const Value accepted = Accept(1);
    // The accepted gift is still listed in this answer, although it no longer counts as pending.
    EXPECT_TRUE(accepted.Get("pending_gifts").AsDictionary().Contains("1"));
    EXPECT_EQ(accepted.Get("num_pending_gifts"), 0);
    const DictionaryRef pieces = accepted.Get("user_equipment_instances").AsDictionary();
    ASSERT_EQ(pieces.Keys().size(), 1);
    // The piece gets an instance id of its own with its new owner, so the test takes the key from
    // the answer instead of expecting 16.
    const Value piece = pieces.Get(pieces.Keys()[0]);
    EXPECT_EQ(piece.Get("equipment_id"), 2002);
    EXPECT_EQ(piece.Get("c_progression"), 2);
    EXPECT_EQ(piece.Get("instance_id").ToString(), pieces.Keys()[0]);
    EXPECT_THAT(Accept(1).ToString(), HasSubstr("already accepted"));
}

TEST_F(LocalServerGifts, AreAcceptedOnceOrGoBack) {
    // Willow's count is taken before she sends anything, so that the rejection has to bring it
    // back to exactly this number.
    const Value before = ItemCount(), willows = ItemCount(willow);
    GiveItems(hazel);
    GiveItems(willow);
    // An offset of 1 skips Willow's gift, the newest, and still finds Hazel's, which has id 1.
    EXPECT_EQ(
        Post("gift/get_pending_gifts/", {{"offset", 1}, {"limit", 50}}).Get("pending_gifts").Get("1").Get("user_id"),
        hazel);
    Accept(1);
    EXPECT_EQ(ItemCount(), before.As<int>() + 2);
    Post("gift/reject_all_from_user/", {{"from_user_id", willow}});
    EXPECT_EQ(ItemCount(willow), willows);
    const Value history = Post("gift/get_gift_history/", {{"offset", 0}, {"limit", 50}});
    // Accepted and rejected gifts both count as confirmed. Only the status tells them apart.
    EXPECT_EQ(history.Get("num_confirmed_gifts"), 2);
    EXPECT_EQ(history.Get("confirmed_gifts").Get("2").Get("status"), "REJECTED");
    const DictionaryRef ladder{
        {"to_user_id", hazel}, {"reward_type", 3}, {"reward_id", 102}, {"amount", 1}, {"message", ""}};
    EXPECT_THAT(Post("gift/send_gift_request/", ladder).ToString(), HasSubstr("can't be sent"));
    // The same item now gets a different refusal, so the server checks the recipient before it
    // checks the item.
    ladder["to_user_id"] = server.CreatePlayer().userId;
    EXPECT_THAT(Post("gift/send_gift_request/", ladder).ToString(), HasSubstr("Player2 can't receive gifts yet."));
}

} // namespace
} // namespace LocalServer
