#include "localserver/timers/timer_help.h"

#include "localserver/common/attributes.h"
#include "localserver/core/feature.h"
#include "localserver/groups/crews.h"
#include "localserver/timers/timer.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* requestsKey = "timer_help_requests";
/// The type of the notice that somebody has helped. Clients show such a notice only for a moment.
constexpr int helpReceivedNoticeType = 34;

void AnswerWithRequests(Call& call, const Player& player) {
    call.answer[requestsKey] = HelpRequestsInCrewOf(player);
}

Timer TimerOf(const Player& owner, const Value& request) {
    return {owner, request.Get("timer_type").As<TimerType>(), request.Get("scope_id").As<int>()};
}

bool IsTimerRunning(const Player& owner, const Value& request) {
    return Timer::IsRunning(owner, request.Get("timer_type").As<TimerType>(), request.Get("scope_id").As<int>());
}

void RequestHelp(Call& call, const Player& player) {
    if (!CrewIdOf(player))
        throw Refusal("Join a Crew to ask for help.");
    const auto type = static_cast<TimerType>(call.Int("timer_type"));
    if (type != TimerType::Construction && type != TimerType::Research && type != TimerType::HeroTier)
        throw Refusal("Your Crew can't help with this. They can only help with room upgrades, research and a Razeze's "
                      "next tier.");
    Timer(player, type, call.Int("scope_id")).RequestHelp();
}

/// Whether the call is meant for `request`, in which a crew member asks for help with a timer. A call without a
/// recipient is meant for all such requests in the crew.
bool IsRequestInCall(const Call& call, const Value& request) {
    return !call.Has("recipient_id") || (request.Get("user_id") == Value(call.Int("recipient_id")) &&
                                         request.Get("timer_type") == Value(call.Int("timer_type")) &&
                                         request.Get("slot") == Value(call.Int("slot")));
}

void HelpWithTimer(const Player& owner, const Value& request, const Player& helper) {
    const ListRef helpers = request.Get("helper_user_ids").AsList();
    if (helpers.Count() >= request.Get("max_help_count").As<int>() ||
        std::ranges::count(helpers, Value(helper.Id())) > 0)
        return;
    helpers.Add(helper.Id());
    TimerOf(owner, request).Shorten(static_cast<int64_t>(Attribute(owner, "timer_help_amount")));
    const std::string name = helper["user"].Get("username").ToString();
    const DictionaryRef notice{{"type", helpReceivedNoticeType},
                               {"message", name + " has made one of your timers shorter!"},
                               {"message_plural", "Your Crew has made your timers shorter {0} times!"}};
    owner.state.Push({.userId = owner.Id()}, {{"transient_notices", ListRef{notice}}});
}

void SendHelp(Call& call, const Player& player) {
    if (!CrewIdOf(player))
        throw Refusal("Join a Crew to help others.");
    for (const auto& [key, request] : HelpRequestsInCrewOf(player)) {
        const bool isWithdrawn = request.IsNull();
        if (isWithdrawn)
            continue;
        const int ownerId = request.Get("user_id").As<int>();
        if (ownerId != player.Id() && IsRequestInCall(call, request))
            HelpWithTimer({call.state, ownerId}, request, player);
    }
    AnswerWithRequests(call, player);
}

/// In older saves, a player's requests for help with timers are stored with the player, and not with the crew.
/// Withdraws these old requests. While the timers are running, the player can ask for help again.
void WithdrawOldRequests(const Player& player) {
    for (const auto& [key, request] : player.Rows(requestsKey)) {
        if (!request.IsNull() && IsTimerRunning(player, request))
            TimerOf(player, request).WithdrawHelpRequest();
    }
    player.Saved().Remove(requestsKey);
}

const Feature feature([](Game& game) {
    game.OnStart(WithdrawOldRequests);
    game.AddMember("crews", {.key = requestsKey});
    game.AddCall("game/timer/get_timer_help_requests/", AnswerWithRequests);
    game.AddCall("game/timer/request_timer_helps/", RequestHelp);
    game.AddCall("game/timer/send_timer_helps/", SendHelp);
});

} // namespace

DictionaryRef HelpRequestsInCrewOf(const Player& player) {
    const std::optional<int> crewId = CrewIdOf(player);
    return crewId ? DictionaryAt(player.state.Document("crews", *crewId), requestsKey) : DictionaryRef();
}

void RemoveTimerHelpRequests(const Player& player) {
    // The client must forget all requests of the crew, which the player is about to leave.
    const DictionaryRef removedRequests;
    for (const auto& [key, request] : HelpRequestsInCrewOf(player)) {
        removedRequests[key] = nullptr;
        if (request.Get("user_id") == Value(player.Id()))
            TimerOf(player, request).WithdrawHelpRequest();
    }
    player.state.Push({.userId = player.Id()}, {{requestsKey, removedRequests}});
}

} // namespace LocalServer
