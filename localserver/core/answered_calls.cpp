#include "localserver/core/answered_calls.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* answersKind = "answered_calls";
/// How many of the latest answers are kept for each player. A client that repeats a call does so long before it has
/// made this many other calls.
constexpr size_t maxSavedCalls = 30;
constexpr size_t maxKeyLength = 100;

/// Returns the call's "Idempotency-Key". Empty if the call has none, or if the caller isn't logged in. Refuses the call
/// if the key is too long.
std::string IdempotencyKeyOf(const Call& call) {
    const std::string key = call.LoggedInUser() ? call.request.Header("Idempotency-Key").value_or("") : "";
    if (key.size() > maxKeyLength)
        throw Refusal(
            "Something went wrong in the game. Please restart it and try again. (Error: invalid request header)");
    return key;
}

/// Returns null if the member isn't saved for the player, or wasn't added with `Game::AddMember`.
const Member* FindMemberOfSavedState(const Call& call, const std::string& key) {
    return call.Caller().Saved().Contains(key) ? call.state.game.FindPlayerMember(key) : nullptr;
}

} // namespace

bool AnswerIfRepeated(Call& call) {
    const std::string key = IdempotencyKeyOf(call);
    const auto document = key.empty() ? std::nullopt : call.state.Find(answersKind, call.UserId());
    if (!document)
        return false;
    const ListRef calls = document->At("calls").AsList();
    const auto earlierCall = std::ranges::find(calls, Value(key), [](const Value& each) { return each.Get("key"); });
    if (earlierCall == calls.end())
        return false;
    for (const auto& [memberKey, earlierValue] : earlierCall->Get("answer").AsDictionary()) {
        // The members that `FindMemberOfSavedState` finds get their current values, which `forClients` converts for the
        // answer. All others have the values of the earlier answer.
        const Member* member = FindMemberOfSavedState(call, memberKey);
        call.answer[memberKey] =
            member ? member->forClients(call.state, call.Caller().Saved().At(memberKey)) : earlierValue;
    }
    return true;
}

void KeepAnswerForRepetition(const Call& call) {
    const std::string key = IdempotencyKeyOf(call);
    // Doesn't save the answer to a login, because it contains an access token. A login can be served twice without
    // harm.
    if (key.empty() || call.answer.Contains("game_state"))
        return;
    const DictionaryRef answer;
    for (const auto& [memberKey, value] : call.answer) {
        // If `FindMemberOfSavedState` finds the member, keeps only its key. `AnswerIfRepeated` fills in its current
        // value.
        answer[memberKey] = FindMemberOfSavedState(call, memberKey) ? Value() : value;
    }
    std::vector<Value>& calls = ListAt(call.state.Document(answersKind, call.UserId()), "calls").Items();
    if (calls.size() >= maxSavedCalls)
        calls.erase(calls.begin());
    calls.push_back(DictionaryRef{{"key", key}, {"answer", answer}});
}

} // namespace LocalServer
