#include "localserver/common/attributes.h"
#include "localserver/core/feature.h"
#include "localserver/groups/crews.h"
#include "localserver/timers/timer.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* requestsKey = "timer_help_requests";

void GetRequests(Call& call, const Player& player) {
    const ValueDictionary requests = player.Rows(requestsKey).Clone();
    for (const Player& mate : CrewmatesOf(player)) {
        for (const auto& [key, request] : mate.Rows(requestsKey))
            requests.Set(key, request);
    }
    call.answer[requestsKey] = requests;
}

void RequestHelp(Call& call, const Player& player) {
    if (!CrewIdOf(player))
        throw Refusal("Join a Crew to ask for help.");
    const auto type = static_cast<TimerType>(call.Int("timer_type"));
    if (type != TimerType::Construction && type != TimerType::Research && type != TimerType::HeroTier)
        throw Refusal("Nobody can help with this kind of timer.");
    Timer(player, type, call.Int("scope_id")).RequestHelp();
    for (const Player& mate : CrewmatesOf(player))
        call.state.Push({.userId = mate.Id()}, {{requestsKey, player.Rows(requestsKey)}});
}

/// A call without a recipient is for every request.
bool IsMeant(const Call& call, const Value& request) {
    return !call.Has("recipient_id") || (request.Get("user_id") == Value(call.Int("recipient_id")) &&
                                         request.Get("timer_type") == Value(call.Int("timer_type")) &&
                                         request.Get("slot") == Value(call.Int("slot")));
}

void Help(const Player& owner, const Value& request, int helperId) {
    const ValueList helpers = request.Get("helper_user_ids").AsList();
    if (helpers.Count() >= request.Get("max_help_count").As<int>() || std::ranges::count(helpers, Value(helperId)) > 0)
        return;
    helpers.Add(helperId);
    Timer(owner, request.Get("timer_type").As<TimerType>(), request.Get("scope_id").As<int>())
        .Shorten(static_cast<int64_t>(Attribute(owner, "timer_help_amount")));
}

void SendHelp(Call& call, const Player& player) {
    if (!CrewIdOf(player))
        throw Refusal("Join a Crew to help others.");
    for (const Player& mate : CrewmatesOf(player)) {
        for (const auto& [key, request] : mate.Rows(requestsKey)) {
            if (!request.IsNull() && IsMeant(call, request))
                Help(mate, request, player.Id());
        }
    }
    GetRequests(call, player);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = requestsKey});
    game.AddCall("game/timer/get_timer_help_requests/", GetRequests);
    game.AddCall("game/timer/request_timer_helps/", RequestHelp);
    game.AddCall("game/timer/send_timer_helps/", SendHelp);
});

} // namespace
} // namespace LocalServer
