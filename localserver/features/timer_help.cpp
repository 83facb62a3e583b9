/*
 * Lets members of a group shorten each other's construction and research timers. A request is a
 * row in the asking player's household, and each helper is recorded in that row. `AddGameCall`
 * answers the caller with their own changes, while changes that concern other members are pushed
 * to them from here.
 */
#include "localserver/features/features.h"
#include "localserver/game/rules.h"
#include "localserver/game/timer.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* requestsKey = "timer_help_requests";

/// The caller and the others of their group, or nobody for a caller without one.
std::vector<int> GroupOf(const Call& call) {
    const Value& groupId = call.Player().Get("group_info").Get("group_id");
    std::vector<int> members;
    for (const auto& [id, player] : call.state.Table("players")) {
        // Without the null test, a caller who has no group could match every other player who has
        // none.
        if (!groupId.IsNull() && player.Get("group_info").Get("group_id") == groupId)
            members.push_back(std::stoi(id));
    }
    return members;
}

void GetRequests(Call& call, Household&) {
    // The rows go straight into the answer. Since the key is then present, `AddGameCall` doesn't
    // replace this group-wide list with the caller's own rows.
    const ValueDictionary requests = DictionaryAt(call.answer, requestsKey);
    for (const int member : GroupOf(call)) {
        for (const auto& [key, request] : Household(call.state, member).Rows(requestsKey))
            requests.Set(key, request);
    }
}

void RequestHelp(Call& call, Household& household) {
    const std::vector<int> group = GroupOf(call);
    if (group.empty())
        throw Refusal("Join a Crew to ask for help.");
    const auto type = static_cast<TimerType>(call.Int("timer_type"));
    if (type != TimerType::Construction && type != TimerType::Research)
        throw Refusal("Nobody can help with this kind of timer.");
    Timer(household, type, call.Int("scope_id")).RequestHelp();
    for (const int member : group) {
        // The caller is left out because `AddGameCall` already puts their changed rows into the
        // answer.
        if (member != household.Id())
            call.Push({.userId = member}, {{requestsKey, household.Rows(requestsKey)}});
    }
}

/// A call without a recipient is for every request.
bool IsMeant(const Call& call, const Value& request) {
    return !call.Has("recipient_id") || (request.Get("user_id") == Value(call.Int("recipient_id")) &&
                                         request.Get("timer_type") == Value(call.Int("timer_type")) &&
                                         request.Get("slot") == Value(call.Int("slot")));
}

void Help(const Household& owner, const Value& request, int helperId) {
    const ValueList helpers = request.Get("helper_user_ids").AsList();
    // Someone who has already helped, or who comes after the last free place, is passed over
    // without a refusal, so the other requests in the same call still get their help.
    if (helpers.Count() >= request.Get("max_help_count").As<int>() || std::ranges::count(helpers, Value(helperId)) > 0)
        return;
    // The list is shared with the request, so this also changes the owner's saved row.
    helpers.Add(helperId);
    // The owner's attribute decides the amount, not the helper's.
    Timer(owner, request.Get("timer_type").As<TimerType>(), request.Get("scope_id").As<int>())
        .Shorten(static_cast<int64_t>(Attribute(owner, "timer_help_amount")));
}

void SendHelp(Call& call, Household& household) {
    const std::vector<int> group = GroupOf(call);
    if (group.empty())
        throw Refusal("Join a Crew to help others.");
    for (const int member : group) {
        if (member == household.Id())
            continue;
        // Made before any help is given, because `Changes` compares with the state at this moment.
        const Household owner(call.state, member);
        for (const auto& [key, request] : owner.Rows(requestsKey)) {
            if (!request.IsNull() && IsMeant(call, request))
                Help(owner, request, household.Id());
        }
        if (const ValueDictionary changes = owner.Changes(); !changes.IsEmpty())
            call.Push({.userId = member}, changes);
    }
    // Comes last so that the answer shows the helpers who were just added.
    GetRequests(call, household);
}

} // namespace

void AddTimerHelp(Routes& routes) {
    AddGameCall(routes, "game/timer/get_timer_help_requests/", GetRequests);
    AddGameCall(routes, "game/timer/request_timer_helps/", RequestHelp);
    AddGameCall(routes, "game/timer/send_timer_helps/", SendHelp);
}

} // namespace LocalServer
