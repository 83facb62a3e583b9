/*
 * Builds the server data that hero tests feed to the client. `Having` and `Healing` return
 * complete answers for `Receive`, while `Timer` returns a bare record that the caller places under
 * a member such as "hero_tier_timer". `StoredHero` then reads what the store made of it.
 */
#pragma once

#include "game/heroes/model/hero_store.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {

class HeroTest : public GameTest {
protected:
    static constexpr int mabel = 1;
    static constexpr int otto = 2;
    static constexpr int juniper = 3;
    static constexpr int wren = 4;

    /// Returns an answer with one hero, who is hired and at home. Level, tier and rank are 1. `changes` adds members to
    /// the hero's record, or replaces them.
    static DictionaryRef Having(int heroType, const DictionaryRef& changes = {}) {
        // The default post follows from the hero type: Mabel's is 11 and Otto's is 12.
        // `Answers::Land(11)` therefore adds the room where Mabel lives.
        const DictionaryRef record{{"hero_type", heroType},
                                   {"active", true},
                                   {"unlocked", true},
                                   {"hero_tier", 1},
                                   {"hero_rank", 1},
                                   {"level", 1},
                                   {"level_experience_end", 100},
                                   {"health", 200},
                                   {"post_id", 10 + heroType}};
        // Runs after the defaults, so a null in `changes` replaces a default: `{"post_id",
        // Value()}` describes a hero without a room.
        for (const auto& [key, value] : changes)
            record.Set(key, value);
        return {{"user_heroes", DictionaryRef{{std::to_string(heroType), record}}}};
    }

    static DictionaryRef Timer(int heroType, int expectedValue, int seconds) {
        return {{"hero_type", heroType},
                {"expected_value", expectedValue},
                {"start_date", Now()},
                {"completion_date", Now() + seconds}};
    }

    // The expected value of 200 is the health that `Having` gives by default.
    static DictionaryRef Healing(int heroType, int seconds) {
        return {{"hero_healing_timers", DictionaryRef{{std::to_string(heroType), Timer(heroType, 200, seconds)}}}};
    }

    // The hero must have been received before.
    static const UserHero& StoredHero(int heroType) { return *HeroStore::Instance().userHeroes.At(heroType); }
};

} // namespace Pellory
