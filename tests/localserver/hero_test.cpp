/*
 * Sends hero calls to a local test server and checks both the answers and what was saved
 * afterwards. The helpers build the parameters of one call each and go through Call, while Hero
 * reads a single value back from the save. For anything that takes time, a test starts a timer,
 * moves on with Wait and then posts hero/gamestate/, whose answer shows what has ended. Some calls
 * are sent twice in a row, because a repeated call must be answered like the first without being
 * charged again.
 */
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

class LocalServerHeroes : public LocalServerGame {
protected:
    // The entries of `more` are set after the hero's type, so one named hero_type would replace
    // it.
    Value Call(std::string_view name, int heroType, const DictionaryRef& more = {}) {
        const DictionaryRef parameters{{"hero_type", heroType}};
        for (const auto& [key, value] : more)
            parameters.Set(key, value);
        return Post("hero/" + std::string(name), parameters);
    }
    Value Feed(int heroType, const char* items) {
        return Call("feed_experience_items/", heroType, {{"counter_unit_amount_map", items}});
    }
    Value TierUp(int heroType, int tier, const char* items = R"({"403": 2})") {
        return Call("tier_up/", heroType,
                    {{"expected_tier", tier}, {"use_points", false}, {"counter_unit_amount_map", items}});
    }
    Value RankUp(int heroType, int rank) {
        return Call("rank_up/", heroType, {{"expected_rank", rank}, {"use_points", false}});
    }
    Value Heal(int heroType, int points, const char* costs) {
        return Call("heal_hero_v2/", heroType, {{"heal_amount", points}, {"expected_costs", costs}});
    }
    // Gives text whatever the type of the saved value, so a level is compared with "5", and two
    // values can be joined to "10 of 30".
    std::string Hero(int heroType, std::string_view member) {
        return server.Saved(Format("user_heroes.{0}.{1}", heroType, member)).ToString();
    }
    void GiveItems() { server.ChangePlayer(R"({"user_items": {"402": {"count": 3}, "403": {"count": 4}}})"); }
};

TEST_F(LocalServerHeroes, AFeedTakesOnlyWhatLeadsToTheCapAndATierUpGoesOn) {
    GiveItems();
    EXPECT_EQ(Feed(1, R"({"401": 1})").Get("user_heroes").Get("1").Get("level"), 2);
    // Two of the three 402 offered are taken and none of the 401, because the two already lead to
    // level 5, the cap of this tier. The rest stays with the player, and no further goal is saved
    // until the tier rises.
    Feed(1, R"({"402": 3, "401": 2})");
    EXPECT_EQ(server.Saved("user_items.402.count"), 1);
    EXPECT_EQ(server.Saved("user_items.401.count"), 2);
    EXPECT_EQ(Hero(1, "level"), "5");
    EXPECT_TRUE(server.Saved("user_heroes.1.level_experience_end").IsNull());
    EXPECT_THAT(Feed(1, R"({"401": 1})").ToString(), HasSubstr("needs a higher tier"));

    EXPECT_EQ(TierUp(1, 2).Get("hero_tier_timer").Get("expected_value"), 2);
    // The repeated call returns the running timer. Together with the refused call for hero 2, the
    // three calls take two 403 and not more: 4 - 2 = 2.
    EXPECT_EQ(TierUp(1, 2).Get("hero_tier_timer").Get("expected_value"), 2) << "sent again";
    EXPECT_THAT(TierUp(2, 2).ToString(), HasSubstr("another Razeze's tier"));
    EXPECT_EQ(server.Saved("user_items.403.count"), 2);
    // The timer runs for 60 seconds. After 59 the hero is still at tier 1, and one second later at
    // tier 2 with a new goal of 1500 experience.
    Wait(59);
    EXPECT_EQ(Post("hero/gamestate/", {}).Get("user_heroes").Get("1").Get("hero_tier"), 1);
    Wait(1);
    const Value state = Post("hero/gamestate/", {});
    EXPECT_EQ(state.Get("user_heroes").Get("1").Get("hero_tier"), 2);
    EXPECT_EQ(state.Get("user_heroes").Get("1").Get("level_experience_end"), 1500);
    EXPECT_EQ(state.Get("user_heroes").Get("1").Get("health"), 380);
    EXPECT_TRUE(state.AsDictionary().At("hero_tier_timer").IsNull());
}

TEST_F(LocalServerHeroes, ATierUpIsFinishedWithResourcesOrItems) {
    server.ChangePlayer(
        R"({"user_items": {"106": {"count": 1}, "403": {"count": 4}}, "resources": {"1": {"amount": 5000}},
                            "user_heroes": {"1": {"experience": 1000, "level": 5}, "2": {"experience": 1000, "level": 5}}})");
    TierUp(1, 2);
    const auto payOff = [&](const char* resources) {
        return Call("speedup_tier_up_with_resources", 1, {{"expected_tier", 2}, {"resources", resources}});
    };
    // An outdated price is refused and costs nothing. Of the 5000, the tier-up itself has taken
    // 500 and the accepted speedup 100, which leaves 4400.
    EXPECT_THAT(payOff(R"({"1": 90, "2": 45, "3": 20})").ToString(), HasSubstr("price has changed"));
    payOff(R"({"1": 100, "2": 50, "3": 25})");
    EXPECT_EQ(Hero(1, "hero_tier"), "2");
    EXPECT_EQ(server.Saved("resources.1.amount"), 5000 - 500 - 100);

    // Hero 2 can start because hero 1's timer has ended, and uses the last two 403. The date of
    // the timer goes back to the server as the one the client expects.
    const Value due = TierUp(2, 2).Get("hero_tier_timer").Get("completion_date");
    const Value finished =
        Call("speedup_tier_up_with_tokens/", 2,
             {{"expected_tier", 2}, {"speedup_token_id", 106}, {"amount", 1}, {"expected_completion_date", due}});
    EXPECT_EQ(finished.Get("user_heroes").Get("2").Get("hero_tier"), 2);
}

TEST_F(LocalServerHeroes, HelpBringsTheEndOfATierUpForward) {
    GiveItems();
    const TestPlayer mate = server.CreatePlayer();
    for (const int member : {player.userId, mate.userId})
        server.JoinCrew(1, member);
    Feed(1, R"({"402": 2})");
    TierUp(1, 2);
    Post("timer/request_timer_helps/", {{"timer_type", 5}, {"scope_id", 1}});
    // Only 10 of the 60 seconds have passed, so the mate's one help has to make up for the other
    // 50.
    Wait(10);
    Post("timer/send_timer_helps/", {}, mate);
    Post("hero/gamestate/", {});
    EXPECT_EQ(Hero(1, "hero_tier"), "2");
    EXPECT_TRUE(server.Saved("hero_tier_timer").IsNull());
}

TEST_F(LocalServerHeroes, AHealEndsByItselfAndFollowsALevelUp) {
    // Healing 120 points costs 63 here. Offering 64 is refused as well, since the price has to
    // match exactly.
    EXPECT_THAT(Heal(2, 120, "[[2,2,64]]").ToString(), HasSubstr("price"));
    const Value timer = Heal(2, 120, "[[2,2,63]]").Get("hero_healing_timers").Get("2");
    EXPECT_EQ(timer.Get("completion_date").As<int>() - timer.Get("start_date").As<int>(), 36);
    // The hero gains a level while the timer runs. The heal must not bring back a health worked
    // out before that, so it ends at 220.
    Feed(2, R"({"401": 1})");
    Wait(36);
    EXPECT_EQ(Post("hero/gamestate/", {}).Get("hero_healing_timers").ToString(), R"({"2":null})");
    EXPECT_EQ(Hero(2, "health"), "220");

    server.ChangePlayer(R"({"user_heroes": {"1": {"health": 100}, "2": {"health": 100}}})");
    // While hero 1 heals, there is no bed left for hero 2. The speedup ends the heal at once with
    // 100 + 100 = 200, and a second one finds nothing left to shorten.
    Heal(1, 100, "[[2,2,52]]");
    EXPECT_THAT(Heal(2, 100, "[[2,2,52]]").ToString(), HasSubstr("All beds for destressing"));
    EXPECT_EQ(Call("speedup_hero_heal", 1).Get("user_heroes").Get("1").Get("health"), 200);
    EXPECT_THAT(Call("speedup_hero_heal", 1).ToString(), HasSubstr("already ended"));
}

TEST_F(LocalServerHeroes, ShardsHireAndRaiseRanksButAreNotSpent) {
    for (const char* time : {"first", "again"})
        EXPECT_EQ(Call("hire/", 3).Get("user_heroes").Get("3").Get("active"), true) << time;
    EXPECT_EQ(Hero(3, "shards") + " of " + Hero(3, "rank_shards_end"), "10 of 30");
    EXPECT_EQ(server.Saved("user_equipment_instances.18.attached_entity_id"), 3) << "a bed of their own";
    for (const char* time : {"first", "again"})
        EXPECT_EQ(RankUp(1, 2).Get("user_heroes").Get("1").Get("hero_rank"), 2) << time;
    EXPECT_EQ(Hero(1, "shards") + " of " + Hero(1, "rank_shards_end"), "30 of 70");
    // Gives exactly the 70 shards that the next rank asks for, along with tier 2. After rank 3
    // there is no next goal, so the saved end is null.
    server.ChangePlayer(R"({"user_heroes": {"1": {"hero_tier": 2, "shards": 70}}})");
    RankUp(1, 3);
    EXPECT_TRUE(server.Saved("user_heroes.1.rank_shards_end").IsNull());
    Post("hero/choose_starting_hero", {{"starting_hero_type", 4}});
    EXPECT_EQ(server.Saved("user_heroes.4.active"), true);
    EXPECT_EQ(server.Saved("user_heroes.4.post_id"), 13) << "a room that opened for them";
    EXPECT_EQ(server.Saved("user_lands.13.building_level"), 1);
}

TEST_F(LocalServerHeroes, FindABedroomHoweverManyAreHiredEarly) {
    server.SetLivingRoom(2);
    Post("hero/hire/", {{"hero_type", 3}});
    // Takes up post 13, the room that hero 4 moves into in the test above. Hero 4 therefore has to
    // get the next one, 14.
    Post("hero/assign_hero", {{"hero_type", 3}, {"post_id", 13}, {"defending", true}});
    Post("purchase/buy_local_store_product/", {{"product_id", "pellory.wren"}, {"product_count", 1}});
    EXPECT_EQ(Hero(4, "post_id"), "14");
}

TEST_F(LocalServerHeroes, RefusesWhatAHeroCannotDoAndChangesNothing) {
    GiveItems();
    const Value before = server.Saved("user_heroes"), items = server.Saved("user_items");
    // The calls are sent while this array is built, from top to bottom, so the copies above must
    // be taken first. By the time the loop checks the first message, the last call has been
    // answered.
    const std::pair<Value, const char*> cases[] = {
        {Call("hire/", 4), "more of their Pops"},
        {Call("hire/", 99), "haven't met"},
        {Feed(3, R"({"401": 1})"), "doesn't live with you"},
        {Feed(1, R"({"401": -1})"), "invalid counter_unit_amount_map"},
        {Feed(1, R"({"401": "many"})"), "invalid counter_unit_amount_map"},
        {Feed(1, R"({"403": 1})"), "don't get experience"},
        {Feed(1, R"({"401": 4})"), "don't have enough"},
        {Feed(1, "{}"), "at least one item"},
        {TierUp(1, 3), "has changed"},
        {TierUp(1, 2), "needs level"},
        {RankUp(1, 3), "has changed"},
        {RankUp(2, 2), "more of this Razeze's Pops"},
        {Heal(1, 1, "[[2,2,0]]"), "health has changed"},
        {Heal(2, -5, "[[2,2,0]]"), "health has changed"},
        {Post("hero/choose_starting_hero", {{"starting_hero_type", 1}}), "as your first one"},
    };
    for (const auto& [answer, message] : cases)
        EXPECT_THAT(answer.ToString(), HasSubstr(message));
    // Comparing the whole rows also catches a change that was only half undone, such as items
    // taken for a refused feed.
    EXPECT_EQ(server.Saved("user_heroes"), before);
    EXPECT_EQ(server.Saved("user_items"), items);
}

} // namespace
} // namespace LocalServer
