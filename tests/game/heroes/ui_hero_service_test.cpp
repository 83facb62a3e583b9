/*
 * Checks the conditions that the interface layer applies before a hero is improved or sent out.
 * Each case stores a record for Otto, runs an action and waits for the message that the player
 * sees. Refused improvements must not reach the server, while a tier-up that can be paid for does.
 * Tables and timers stay in place between the cases of a test, so their order matters.
 */
#include "game/heroes/ui/ui_hero_service.h"
#include "tests/game/harness/outcome.h"
#include "tests/game/heroes/hero_fixture.h"
#include "tests/game/inventory/inventory_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

class UIHeroServiceTest : public WithPossessions<WithInterface<HeroTest>> {
protected:
    /// Runs `action` on Otto, with these changes to his record, and expects a refusal: the player sees the reason, the
    /// failure callback runs once, and no call is sent.
    template <class Action>
    void ExpectRefusal(const DictionaryRef& changes, Action action, std::string_view reason) {
        // Each case starts from the default record plus its own changes, so a tier of 9 from one
        // case does not carry over to the next.
        Receive(Having(otto, changes));
        Outcome<> outcome;
        action(StoredHero(otto), outcome);
        player.WaitFor(reason);
        // The reason is attached to the checks so that a failure shows which of the many cases it
        // belongs to.
        EXPECT_EQ(outcome.failures.size(), 1) << reason;
        EXPECT_THAT(UntakenCalls(), testing::IsEmpty()) << reason;
    }
};

TEST_F(UIHeroServiceTest, SaysWhatStandsInTheWayOfAnImprovement) {
    // The three lambdas share one signature so that `ExpectRefusal` can run any of them and pass
    // in the outcome whose failures it counts.
    const auto level = [](const UserHero& hero, Outcome<>& outcome) {
        UIHeroService::LevelHero(hero, {{401, 1}}, {}, outcome.Failure());
    };
    const auto tier = [](const UserHero& hero, Outcome<>& outcome) {
        UIHeroService::TierHero(hero, {}, outcome.Failure());
    };
    const auto rank = [](const UserHero& hero, Outcome<>& outcome) {
        UIHeroService::RankHero(hero, {}, outcome.Failure());
    };
    ReceiveTables(
        R"({"hero_tiers": {"2": {"2": {"hero_type": 2, "hero_tier": 2, "name": "Sir Otto", "level_required": 5,
                                                 "active": true, "max_level": 10, "level_curve_id": 1}}}})");
    // The null experience end marks the last level of the current tier, so feeding is refused.
    ExpectRefusal({{"level", 5}, {"level_experience_end", Value()}}, level, "Tier up first.");
    ExpectRefusal({{"hero_tier", 9}}, tier, " has reached max Tier!");
    ExpectRefusal({}, tier, "Sir Otto needs to be Level 5 to upgrade to Tier 2!");
    ExpectRefusal({{"hero_rank", 9}}, rank, "Otto's Talents are maxed!");
    ExpectRefusal({{"hero_rank", 2}}, rank, "Increase Otto's Tier first!");
    // 11 shards are below the 30 that end this rank.
    ExpectRefusal({{"shards", 11}, {"rank_shards_start", 10}, {"rank_shards_end", 30}}, rank,
                  "You don't have enough Otto Razeze Pops.");

    ReceiveTables(R"({"hero_ranks": {"2": {"2": {"hero_type": 2, "hero_rank": 2, "shards_required": 30}}}})");
    // 35 shards exceed the 30 needed, so shards are not the obstacle here. The new row for rank 2
    // has no "active" flag, and the talents count as maxed.
    ExpectRefusal({{"shards", 35}, {"rank_shards_end", 30}}, rank, "Otto's Talents are maxed!");

    // One tier-up at a time is allowed across all heroes, so Mabel's timer blocks Otto even though
    // he has the required level. This case comes last because the timer remains in the store.
    Receive({{"hero_tier_timer", Timer(mabel, 2, 60)}});
    ExpectRefusal({{"level", 5}}, tier, "Mabel is currently upgrading!");
}

TEST_F(UIHeroServiceTest, SendsWhatTheNextTierCosts) {
    Receive(Having(otto, {{"level", 5}}));
    // These amounts cover the cost, so the local checks pass and the call is sent. The refusal
    // then comes from the server, and its text must reach the player with a single failure
    // callback.
    ReceiveResource(coins, 9000);
    ReceiveResource(snacks, 9000);
    ReceiveItem(403, 2);
    Outcome<> outcome;
    UIHeroService::TierHero(StoredHero(otto), {}, outcome.Failure());
    TakeCall("game/hero/tier_up/").Refuse("Not today");
    player.WaitFor("Not today");
    EXPECT_EQ(outcome.failures.size(), 1);
}

TEST_F(UIHeroServiceTest, OnlyARestedHeroWithARoomGoesOut) {
    const auto expect = [&](const DictionaryRef& changes, std::string_view reason) {
        Receive(Having(otto, changes));
        EXPECT_FALSE(UIHeroService::ValidateIfHeroIsSendableFromHome(otto));
        player.WaitFor(reason);
    };
    // No hero has been received yet, so there is nobody to send.
    EXPECT_FALSE(UIHeroService::ValidateSendableHeroesAvailable());
    EXPECT_FALSE(UIHeroService::ValidateIfHeroIsSendableFromHome(wren));
    player.WaitFor("You haven't met this Razeze yet!");
    expect({{"health", 0}}, "Otto is too Stressed!");
    // Both obstacles apply here, and the missing room is the one reported, ahead of the stress.
    expect({{"health", 0}, {"post_id", Value()}}, "Move Otto in first!");
    expect({{"location_type", 1}, {"location_id", 5}}, "Otto isn't home!");
    // The default record replaces the one that placed Otto elsewhere, so he is home, rested and
    // housed again.
    Receive(Having(otto));
    EXPECT_TRUE(UIHeroService::ValidateIfHeroIsSendableFromHome(otto));
    EXPECT_TRUE(UIHeroService::ValidateSendableHeroesAvailable());
}

} // namespace
} // namespace Pellory
