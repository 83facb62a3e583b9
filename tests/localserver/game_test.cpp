/*
 * Plays through the home of a player: building, research, purchases, speed-ups, rewards, heroes
 * and help from a crew. Most steps are calls to the server, whose answers carry the changed parts
 * of the state or the text of a refusal. The tests move the clock by hand, so durations and prices
 * can be checked to the second. Rewards and prerequisites are tested on the state itself, without
 * a call.
 */
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

// Adds a prerequisite whose value is the id itself. A rule such as {"sw": ["Oak", "O"]} then
// compares two texts from the test, which allows operators to be tried without any saved state
// behind them.
const Feature names([](Game& game) {
    game.AddPrerequisite("test_names", [](const Player&, const std::string& id) { return id; });
});

class LocalServerHome : public LocalServerGame {
protected:
    // The rooms used here have the same number as their building, so `land` serves for both.
    // `level` is the level to reach, and has to be one above the present one.
    Value Upgrade(int land, int level) {
        return Post("city/start_building_construction/",
                    {{"land_id", land}, {"building_id", land}, {"building_level", level}, {"use_points", true}});
    }

    // `resources` is the expected price as JSON text, not as a dictionary, for example {"1": 50,
    // "2": 25}.
    Value Research(int id, int level, const char* resources) {
        return Post("requirement/start_research/",
                    {{"research_id", id}, {"level", level}, {"resources", resources}, {"counter_units", "{}"}});
    }

    // The present is cut to whole seconds before it is subtracted, so a second that has begun
    // still counts as left.
    int64_t SecondsLeft(const Value& timer) {
        return timer.Get("completion_date").As<int64_t>() - static_cast<int64_t>(DateTime::UtcNow().ToUnixSeconds());
    }
};

TEST_F(LocalServerHome, AnUpgradeIsChargedTimedAndOpensWhatItUnlocks) {
    const Value started = Upgrade(1, 2);
    EXPECT_EQ(started.Get("resources").Get("1").Get("amount"), 1600);
    // The price was 400 of the 2000 coins. No gems were spent, so the answer leaves out the bank
    // account, although `use_points` was set.
    EXPECT_TRUE(started.Get("bank_account").IsNull());
    EXPECT_FALSE(started.Get("user_lands").IsNull());
    EXPECT_THAT(Upgrade(2, 2).ToString(), HasSubstr("builders are busy"));
    EXPECT_THAT(Post("city/complete_building_construction/", {{"land_id", 1}}).ToString(), HasSubstr("isn't finished"));

    // The upgrade takes exactly 40 seconds, so it can be completed from this moment on.
    Wait(40);
    const Value lands = Post("city/complete_building_construction/", {{"land_id", 1}}).Get("user_lands");
    EXPECT_EQ(lands.Get("1").Get("building_level"), 2);
    EXPECT_EQ(lands.Get("1").Get("row_version"), 2);
    // Level 2 opens room 13 but not yet room 14.
    EXPECT_FALSE(lands.Get("13").IsNull());
    EXPECT_TRUE(lands.Get("14").IsNull());

    // The room has produced for 100 seconds at the rate of level 1: the 40 seconds above, and 60 seconds because new
    // players begin with the production of a minute. Now it produces for 30 seconds at the rate of level 2.
    Wait(30);
    const Value collected = Post("resource/collect_produced_resources/", {{"resource_type", 1}});
    EXPECT_EQ(collected.Get("collected_rewards").AsList()[0].Get("amount"), 150);
    // No time has passed since the last collection, so there is nothing to collect. The answer is
    // then an empty list and not a null.
    EXPECT_EQ(Post("resource/collect_produced_resources/", {{"resource_type", 1}}).Get("collected_rewards"), ListRef());
}

TEST_F(LocalServerHome, AnUpgradeNeverLowersARoom) {
    Upgrade(1, 2);
    // The room gets ahead of its own upgrade. Completing the upgrade to level 2 must keep the 5.
    server.SetLivingRoom(5);
    Wait(40);
    Post("city/complete_building_construction/", {{"land_id", 1}});
    EXPECT_EQ(server.Saved("user_lands.1.building_level"), 5);
}

TEST_F(LocalServerHome, ASpeedUpCostsWhatTheWholeSecondsLeftDo) {
    Upgrade(1, 2);
    // After 24 of the 40 seconds at most 16 are left, and finishing them costs 2 of the 200 gems.
    Wait(24);
    const Value finished = Post("city/speedup_building_construction/", {{"land_id", 1}});
    EXPECT_EQ(finished.Get("bank_account").Get("points"), 200 - 2) << "the 16th is running out";
}

TEST_F(LocalServerHome, AResearchPaysItsRewardAndHastensTheNext) {
    // Research 301 is locked while the living room is at level 1, so the room is raised first.
    server.ChangePlayer(R"({"user_lands": {"1": {"building_level": 2}}})");
    Research(301, 1, R"({"1": 50, "2": 25})");
    const Value finished = Post("requirement/complete_research_with_points/", {{"research_id", 301}, {"level", 1}});
    EXPECT_EQ(finished.Get("researches"), ListRef());
    // Finishing at once costs 2 gems and the research pays 10, so 208 remain.
    EXPECT_EQ(finished.Get("bank_account").Get("points"), 200 - 2 + 10);
    EXPECT_EQ(finished.Get("bank_account").Get("version"), 2);
    EXPECT_EQ(SecondsLeft(Research(301, 2, R"({"1": 100, "2": 50})").Get("researches").AsList()[0]), 18);
}

TEST_F(LocalServerHome, APaidOrderIsGrantedOnceWhoeverRepeatsIt) {
    // Each delivery names the same order, o1. Only the signature and the caller differ, so
    // whatever changes between the answers comes from one of these two.
    const auto deliver = [&](const char* signature, const TestPlayer& caller) {
        return Post(
            "android/purchase_product/",
            {{"signed_data", R"({"order_id": "o1", "product_id": "pellory.builders_pack"})"}, {"signature", signature}},
            caller);
    };
    EXPECT_THAT(deliver("forged", player).ToString(), HasSubstr("hasn't confirmed"));
    EXPECT_EQ(deliver("pretend", player).Get("product_ids"), ListRef{"pellory.builders_pack"});
    EXPECT_EQ(server.Saved("bank_account.points"), 200 + 300);
    EXPECT_EQ(server.Saved("user_items.102.count"), 1 + 19);
    // The order is used up for everyone, not just for its buyer. A repeat is no error, but it
    // names no products and grants nothing: the buyer stays at 500 gems and the new player at 200.
    for (const TestPlayer& caller : {player, server.CreatePlayer()}) {
        const Value repeated = deliver("pretend", caller);
        EXPECT_TRUE(repeated.Get("exception").IsNull());
        EXPECT_TRUE(repeated.Get("product_ids").IsNull());
        EXPECT_EQ(server.Saved("bank_account.points", caller.userId), caller.userId == player.userId ? 500 : 200);
    }
}

TEST_F(LocalServerHome, RefusesWhatThePlayerCannotDoAndChangesNothing) {
    // This upgrade keeps running through the cases below. They need its true completion date to
    // get past the check for a stale one and reach the later refusals.
    const Value completionDate = Upgrade(2, 2).Get("constructions").Get("2").Get("completion_date");
    const auto speedUp = [&](int token, int amount, const Value& expected) {
        return Post(
            "city/speedup_building_construction_token/",
            {{"land_id", 2}, {"speedup_token_id", token}, {"amount", amount}, {"expected_completion_date", expected}});
    };
    const auto buy = [&](int item, int amount) {
        return Post("item/purchase_items_with_points/", {{"item_id", item}, {"amount", amount}});
    };
    // Taken before the array, whose calls run as it is filled.
    const Value before = server.Saved("user_items");
    // Each case breaks one rule. Upgrade(1, 3) skips a level, and speedUp(101, 1, 0) names a wrong
    // completion date. With INT_MAX the price gets far too large to pay, and it must be refused as
    // such rather than overflow into a sum the player has.
    const std::pair<Value, const char*> cases[] = {
        {Upgrade(1, 3), "level of this room has changed"},
        {Upgrade(2, 2), "already"},
        {Upgrade(99, 1), "doesn't have this room"},
        {Research(301, 1, R"({"1": 50, "2": 25})"), "unlocked"},
        {Research(900, 2, "{}"), "level of this research has changed"},
        {speedUp(101, 1, 0), "has changed"},
        {speedUp(101, 6, completionDate), "don't have enough"},
        {speedUp(104, 1, completionDate), "can't make this timer shorter"},
        {speedUp(201, 1, completionDate), "can't use this item"},
        {buy(101, -1), "at least 1"},
        {buy(101, INT_MAX), "enough Gems"},
        {buy(611, 1), "isn't for sale"},
        {buy(613, 2), "that many"},
        {buy(5, 1), "isn't in the game any more"},
        {Post("timer/request_timer_helps/", {{"timer_type", 1}, {"scope_id", 2}}), "Join a Crew"},
        {Post("timer/send_timer_helps/", {}), "Join a Crew"},
    };
    for (const auto& [answer, message] : cases)
        EXPECT_THAT(answer.ToString(), HasSubstr(message));
    // Now the timer has run out. The date is still the right one, but a token must not be spent on
    // a finished upgrade.
    Wait(40);
    EXPECT_THAT(speedUp(101, 1, completionDate).ToString(), HasSubstr("already finished"));
    EXPECT_EQ(server.Saved("user_items"), before);
    EXPECT_EQ(server.Saved("bank_account.points"), 200);
}

TEST_F(LocalServerHome, AVideoSpeedsUpItsOwnTimerAndOnlyOnce) {
    const Value started = Upgrade(2, 2).Get("constructions").Get("2").Get("completion_date");
    // The ticket is tied to the room in `target_key`, which decides below where it can be used.
    const auto request = [&](int land) {
        return Post("rewarded_video/request_ticket_for_target/",
                    {{"reward_type", 1}, {"target_type", 1}, {"target_key", land}, {"timestamp", 0}})
            .Get("ticket_id");
    };
    // Speeds up room 2 whatever room the ticket is for. The completion date is read anew each
    // time, so a refusal can only come from the ticket and not from a stale date.
    const auto watch = [&](const Value& ticket) {
        return Post("city/speedup_building_construction_rewarded_video/",
                    {{"ticket_id", ticket},
                     {"land_id", 2},
                     {"expected_completion_date", server.Saved("constructions.2.completion_date")}});
    };
    const Value ticket = request(2);
    EXPECT_THAT(watch(request(3)).ToString(), HasSubstr("already got the reward"));
    // A video takes 30 seconds off. The refused ticket for room 3 has left the timer alone, or the
    // difference would be 60.
    EXPECT_EQ(watch(ticket).Get("constructions").Get("2").Get("completion_date"), started.As<int64_t>() - 30);
    EXPECT_THAT(watch(ticket).ToString(), HasSubstr("already got the reward"));
    // The two watches match the two tickets that were requested, although only one of them has
    // shortened a timer.
    EXPECT_EQ(Post("rewarded_video/get_current_rewarded_video_watches/", {})
                  .Get("rewarded_video_watches")
                  .Get("1")
                  .AsList()
                  .Count(),
              2);
}

TEST_F(LocalServerHome, EveryTypeOfRewardIsGranted) {
    server.WithState([&](State& state) {
        const Player owner(state, player.userId);
        // Grants one reward and returns what is then saved at `path`, or null if there is nothing.
        // The grants add up on the same player, so the order of the lines below matters.
        const auto after = [&](RewardType type, int id, int64_t amount, const char* path) {
            Grant(owner, {type, id, amount});
            const Value* found = Json::Select(owner.Saved(), path);
            return found ? *found : Value();
        };
        EXPECT_EQ(after(RewardType::Points, 0, 5, "bank_account.points"), 205);
        EXPECT_EQ(after(RewardType::Resource, 2, 5, "resources.2.amount"), 805);
        EXPECT_EQ(after(RewardType::Item, 302, 2, "user_items.302.count"), 2);
        EXPECT_EQ(after(RewardType::Energy, 1, 5, "user_energy.1.last_update_amount"), 25);
        EXPECT_EQ(after(RewardType::Requirement, 301, 2, "user_requirements.301.level"), 2);
        // An amount of 2 makes two separate pieces, 18 and 19. Finding the second shows that both
        // were made.
        EXPECT_EQ(after(RewardType::Furniture, 1001, 2, "user_equipment_instances.19.equipment_id"), 1001);
        // A single shard creates the row of hero 4 but doesn't hire them yet. The next grant does.
        EXPECT_EQ(after(RewardType::HeroShards, 4, 1, "user_heroes.4.active"), false);
        EXPECT_EQ(after(RewardType::Hero, 4, 1, "user_heroes.4.active"), true);
        EXPECT_EQ(owner["user_heroes"].Get("4").Get("shards"), 10) << "what a hire takes";
        // This takes all 10 shards, so that the next charge finds none and has to throw.
        Charge(owner, {RewardType::HeroShards, 4, 10});
        EXPECT_THROW(Charge(owner, {RewardType::HeroShards, 4, 1}), Refusal);
    });
}

TEST_F(LocalServerHome, PrerequisitesAreJudgedAsTheClientDoes) {
    // The first two rows differ only in the items, so every entry of a rule has to hold. Room 1 is
    // at exactly 601, as "ge" and "le" both hold, so the "any" after it is met by room 3 alone. An
    // empty "any" is never met. Texts that are numbers compare as numbers: 9 is less than 10,
    // though "9" sorts after "10". Ordering a word against a number fails.
    const std::pair<const char*, bool> cases[] = {
        {R"({"hero_levels": {"eq": ["1", 1]}, "items_owned": {"ne": ["101", 4]}})", true},
        {R"({"hero_levels": {"eq": ["1", 1]}, "items_owned": {"gt": ["101", 5]}})", false},
        {R"({"land_states": {"all": [{"ge": ["1", 601]}, {"le": ["1", 601]}]}})", true},
        {R"({"land_states": {"any": [{"lt": ["1", 601]}, {"lt": ["3", 601]}]}})", true},
        {R"({"land_states": {"any": []}})", false},
        {R"({"hero_ranks": {"ge": ["5", 1]}})", false},
        {R"({"test_names": {"sw": ["Oak", "O"]}})", true},
        {R"({"test_names": {"nsw": ["Oak", "O"]}})", false},
        {R"({"test_names": {"eq": ["Oak", "Elm"]}})", false},
        {R"({"test_names": {"gt": ["9", "10"]}})", false},
        {R"({"test_names": {"lt": ["9", "10"]}})", true},
        {R"({"test_names": {"ge": ["Oak", "10"]}})", false},
    };
    server.WithState([&](State& state) {
        for (const auto& [rules, areMet] : cases)
            EXPECT_EQ(AreMet(Player(state, player.userId), Json::Parse(rules)), areMet) << rules;
    });
}

TEST_F(LocalServerHome, AHeroWhoLosesTheirRoomStopsDefending) {
    // Hero 2 appears in neither call. They lose their post because hero 1 moves into it, and must
    // stop defending along with that.
    server.Post("game/hero/unassign_hero", {{"hero_type", 1}}, player.accessToken);
    server.Post("game/hero/assign_hero", {{"hero_type", 1}, {"post_id", 12}, {"defending", true}}, player.accessToken);
    EXPECT_EQ(server.Saved("user_heroes.1.post_id"), 12);
    EXPECT_TRUE(server.Saved("user_heroes.2.post_id").IsNull());
    EXPECT_EQ(server.Saved("user_heroes.2.defending"), false);
}

TEST_F(LocalServerHome, EachCrewMateShortensATimerOnce) {
    const TestPlayer mate = server.CreatePlayer(), stranger = server.CreatePlayer();
    // Room 2 is upgraded twice in this test, to levels 3 and 4. The living room and the resources
    // are raised far enough for both.
    server.ChangePlayer(R"({"user_lands": {"1": {"building_level": 4}, "2": {"building_level": 2}},
                            "resources": {"1": {"amount": 9000}, "2": {"amount": 9000}, "3": {"amount": 9000}}})");
    for (const int member : {player.userId, mate.userId})
        server.ChangePlayer(R"({"group_info": {"group_id": 1, "role": 3}})", member);
    Upgrade(2, 3);
    Post("timer/request_timer_helps/", {{"timer_type", 1}, {"scope_id", 2}});

    // Only one of the four calls counts. The stranger is in no crew, the player can't help
    // themselves, and the mate's second help is ignored. One help takes 60 of the 90 seconds.
    for (const TestPlayer& helper : {stranger, player, mate, mate})
        Post("timer/send_timer_helps/", {}, helper);
    EXPECT_EQ(SecondsLeft(server.Saved("constructions.2")), 90 - 60);

    // Gives the request as `who` sees it, or null if it isn't shown to them.
    const auto request = [&](const TestPlayer& who) {
        return Post("timer/get_timer_help_requests/", {}, who).Get("timer_help_requests").Get("1_1_2");
    };
    // A request belongs to the crew it was made in. It disappears for the mate when the player
    // leaves, and doesn't follow the player into the next crew.
    Post("group/leave_group/", {{"group_id", 1}});
    EXPECT_TRUE(request(mate).IsNull());
    server.JoinCrew(2);
    EXPECT_TRUE(request(player).IsNull());
    Post("timer/request_timer_helps/", {{"timer_type", 1}, {"scope_id", 2}});
    EXPECT_FALSE(request(player).IsNull()) << "the next crew can be asked as well";
    // Finishing the upgrade removes its request too, and frees the room for the next one.
    Post("city/speedup_building_construction/", {{"land_id", 2}});
    EXPECT_TRUE(request(player).IsNull());

    Upgrade(2, 4);
    Post("timer/request_timer_helps/", {{"timer_type", 1}, {"scope_id", 2}});
    EXPECT_FALSE(request(player).IsNull());
    // Moves the clock exactly to the end of the timer, without completing the upgrade. The request
    // has to vanish by time alone, since there is nothing left to shorten.
    server.AdvanceClock(TimeSpan::FromSeconds(SecondsLeft(server.Saved("constructions.2"))));
    EXPECT_TRUE(request(player).IsNull()) << "which only waits to be completed";
}

} // namespace
} // namespace LocalServer
