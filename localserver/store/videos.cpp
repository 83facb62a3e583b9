#include "localserver/store/videos.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "runtime/format.h"

#include <algorithm>

// The tickets for watching videos. The player gets a ticket before a video, and uses it up for the reward. Only the
// client knows whether the video was watched.

namespace LocalServer {
namespace {

constexpr const char* speedUpRewardType = "1";

/// The number of videos per day is limited. Such a "day" has only this many seconds.
constexpr int secondsInAVideoDay = 600;
/// The greatest number of tickets for one type of reward within `secondsInAVideoDay`. Unused tickets count, too.
constexpr int maxTickets = 100;

ListRef SavedTicketsOf(const Player& player, const std::string& rewardType) {
    return ListAt(player.Rows("rewarded_video_watches"), rewardType);
}

void RemoveOldTickets(const Player& player, const std::string& rewardType) {
    std::erase_if(SavedTicketsOf(player, rewardType).Items(), [&](const Value& ticket) {
        return ticket.Get("timestamp").AsOrDefault<int64_t>() < player.Now() - secondsInAVideoDay;
    });
}

void GetWatches(Call& call, const Player& player) {
    for (const auto& [rewardType, tickets] : player.Rows("rewarded_video_watches"))
        RemoveOldTickets(player, rewardType);
    call.answer["rewarded_video_watches"] = player.Rows("rewarded_video_watches");
}

void RequestTicket(Call& call, const Player& player) {
    const std::string rewardType = ToText(call.Int("reward_type"));
    RemoveOldTickets(player, rewardType);
    const ListRef tickets = SavedTicketsOf(player, rewardType);
    const Value& limit = World::Setting("config").Get("rewarded_video_watch_limits_by_type").Get(rewardType);
    if (limit.IsNull())
        throw Refusal("You can't get a reward for watching a video here.");
    const auto redeemedCount =
        std::ranges::count_if(tickets, [](const Value& ticket) { return ticket.Get("redeemed").AsOr(false); });
    if (redeemedCount >= limit.As<int64_t>() || tickets.Count() >= maxTickets)
        throw Refusal("You can't watch more videos right now. Try again in a few minutes.");
    // The target is what the video is for, such as a timer that it makes shorter.
    const DictionaryRef ticket{{"target_type", call.Int("target_type")},
                               {"target_key", call.Int("target_key")},
                               {"timestamp", player.Now()},
                               {"ticket_id", Format("video-{0}", call.state.NextNumber("video"))},
                               {"redeemed", false}};
    tickets.Add(ticket);
    call.answer = ticket.Clone();
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "rewarded_video_watches", .isInGameState = false});
    game.OnLogin([](Call& call) { GetWatches(call, call.Caller()); });
    game.AddCall("game/rewarded_video/get_current_rewarded_video_watches/", GetWatches);
    game.AddCall("game/rewarded_video/request_ticket_for_target/", RequestTicket);
});

} // namespace

void UseUpSpeedUpTicket(const Player& player, const std::string& ticketId, int timerType, int timerSubjectId) {
    RemoveOldTickets(player, speedUpRewardType);
    for (const Value& ticket : SavedTicketsOf(player, speedUpRewardType)) {
        if (ticket.Get("ticket_id") == Value(ticketId) && ticket.Get("target_type") == Value(timerType) &&
            ticket.Get("target_key") == Value(timerSubjectId) && ticket.Get("redeemed") == Value(false)) {
            ticket.AsDictionary()["redeemed"] = true;
            return;
        }
    }
    throw Refusal("You've already got the reward for this video.");
}

} // namespace LocalServer
