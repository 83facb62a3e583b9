#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "runtime/format.h"

// The daily reward. Each day, the player can collect the next reward of their row in the table "checkin_reward_tracks".
// The reward becomes available at midnight and doesn't expire. After the last reward of the row, the first one comes
// again.

namespace LocalServer {
namespace {

constexpr const char* statusKey = "check_in_reward_status";
constexpr const char* dayKey = "next_check_in_day";
constexpr const char* timeKey = "next_check_in_time";

/// How many seconds early a reward can be collected. The client knows the time only to a second, so it may make the
/// call a little too early.
constexpr int secondsClientMayBeEarly = 2;

void CollectDailyReward(Call& call, const Player& player) {
    const DictionaryRef status = player.Rows(statusKey);
    const int day = status.At(dayKey).As<int>();
    const auto due = status.At(timeKey).As<int64_t>();
    if (player.Now() + secondsClientMayBeEarly < due)
        throw Refusal("You've already collected your daily reward. Come back tomorrow for the next one.");
    const Value& track = World::RequireRow("checkin_reward_tracks", status.At("track_id").As<int>());
    const Value& rewardOfDay = track.Get("rewards").Get(ToText(day));
    call.answer["collected_rewards"] = GrantAll(player, ListRef{rewardOfDay});
    call.answer["check_in_result"] = DictionaryRef{{"check_in_day", day}, {"reward_reveal_asset", ""}};
    // A reward that was collected early counts for the day on which it was due.
    const int64_t countedTime = std::max(player.Now(), due);
    status[timeKey] = player.state.MidnightAfter(countedTime);
    const bool isLastDay = day == status.At("max_check_in_day").As<int>();
    status[dayKey] = isLastDay ? 1 : day + 1;
}

const Feature feature([](Game& game) {
    game.AddMember({.key = statusKey});
    game.AddCall("game/check_in/get_user_check_in_reward_status",
                 [](Call& call, const Player& player) { call.answer[statusKey] = player.Rows(statusKey); });
    game.AddCall("game/check_in/collect_user_check_in_reward", CollectDailyReward);
    // Makes the next reward due at the next midnight at the latest. It may be due much later if the player collected
    // the last reward while the system's clock was ahead.
    game.OnTimeJump([](const Player& player, int64_t) {
        Value& due = player.Rows(statusKey)[timeKey];
        due = std::min(due.AsOrDefault<int64_t>(), player.state.MidnightAfter(player.Now()));
    });
    // Nothing schedules this event any more, but older saves may still contain it.
    game.AddEvent("check_in_track_begins",
                  [](const Player& player, const DictionaryRef&) { player.Rows(statusKey)[dayKey] = 1; });
});

} // namespace
} // namespace LocalServer
