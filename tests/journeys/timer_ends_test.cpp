/*
 * Checks that a screen with a timer tells its end once, without falling back to the countdown.
 * Seven screens are each filled at five moments around the end, from 1.3 seconds before it to 0.6
 * seconds after. The server's answer is sent twice: first to open the screen, then with an old
 * server time, to see whether the delay brings the countdown back.
 */
#include "tests/game/harness/answers.h"
#include "tests/game/heroes/hero_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using TimerEndsTest = WithInterface<HeroTest>;

/// Returns an answer with timers of several kinds, which run from `start` to `end`. `now` is the server's time.
std::string Timers(int start, int end, int now) {
    // `Format` turns a doubled brace into a single one, so only `{0}`, `{1}` and `{2}` are filled
    // in. The timers share one end, so the same answer serves every screen.
    return Format(R"({{"server_time": {2},
        "constructions": {{"1": {{"land_id": 1, "level_regen_unit_id": 1, "level": 2, "start_date": {0}, "completion_date": {1}}}}},
        "research": {{"research_id": 301, "level": 1, "start_date": {0}, "completion_date": {1}}},
        "hero_tier_timer": {{"hero_type": 1, "expected_value": 2, "start_date": {0}, "completion_date": {1}}},
        "hero_healing_timers": {{"1": {{"hero_type": 1, "expected_value": 200, "start_date": {0}, "completion_date": {1}}}}},
        "duration_quests": {{"last_updated": {2}, "city_quest_update": {{"next_refresh": 9999999999, "unlocked": true}},
            "city_quests": [{{"id": 5, "quest_type": 6, "duration": 5, "start_date": {0}, "completion_date": {1}}}]}},
        "check_in_reward_status": {{"track_id": 1, "next_check_in_day": 2, "max_check_in_day": 30, "next_check_in_time": {1}}}}})",
                  start, end, now);
}

TEST_F(TimerEndsTest, EachScreenTellsTheEndOnceWheneverItIsFilled) {
    const struct {
        const char* view;
        ListRef args;
        const char* next;
    } screens[] = {
        {"Home/RoomUpgradePopup", {1}, "Complete"},      {"Research/ResearchTierupPopup", {301}, "Complete"},
        {"Research/ResearchListDialog", {}, "Complete"}, {"Heroes/RazezeHealDialog", {mabel}, "Nearly there!"},
        {"Heroes/HeroTierUp", {mabel}, "Ready!"},        {"Events/DurationQuestListDialog", {}, "Collect"},
        {"Events/DailyLoginDialog", {}, "Collect"}};
    ReceiveConfig(R"({"unfolding_overrides": {"DURATION_QUEST": 1, "RESEARCH": 1}})");
    Receive(Answers::Land(1));
    Receive(Having(mabel, {{"health", 20}}));
    for (const auto& [view, args, next] : screens) {
        for (const double secondsLeft : {1.3, 0.8, 0.4, 0.0, -0.6}) {
            SCOPED_TRACE(Format("{0} filled {1} seconds before the end", view, secondsLeft));
            const int start = Now();
            const int end = start + 4;
            Receive(Timers(start, end, start));
            Present({view, "dialog"}, args);
            // Runs to the wanted moment however long opening took: with 0.8 seconds left and an
            // end at start + 4, until 3.2 seconds after the start.
            RunSeconds(end - secondsLeft - clock.UtcNow().ToUnixSeconds());
            // Less than a second before the end, the screen may already tell it, so only 1.3 is
            // checked here.
            EXPECT_TRUE(secondsLeft < 1 || !player.Sees(next));

            // This answer was under way for a second, so its server time is a second old.
            Receive(Timers(start, end, Now() - 1));
            // Ten looks over three seconds. The count starts from not told, so one lasting
            // appearance gives 1, while a flicker that ends in the told state gives at least 3.
            int changes = 0;
            bool isTold = false;
            for (int step = 0; step < 10; ++step) {
                const bool wasTold = std::exchange(isTold, player.Sees(next));
                changes += isTold != wasTold;
                RunSeconds(0.3);
            }
            EXPECT_TRUE(isTold);
            EXPECT_EQ(changes, 1);
            EXPECT_FALSE(player.Sees("1s"));
            EXPECT_FALSE(player.CanTap("Destress") || player.Sees("Tier Up"))
                << "while the server has yet to end the last one";
            CloseAllViews();
        }
    }
}

} // namespace
} // namespace Pellory
