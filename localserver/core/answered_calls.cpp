#include "localserver/core/answered_calls.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* kind = "answered_calls";
/// How many of the latest answers are kept for each player. A client that repeats a call does so long before it has
/// made this many other calls.
constexpr size_t callsKept = 30;
constexpr size_t longestKey = 100;

/// Returns the call's "Idempotency-Key". Empty if the call has none, or if the caller isn't logged in. Refuses the call
/// if the key is too long.
std::string KeyOf(const Call& call) {
    const std::string key = call.LoggedInUser() ? call.request.Header("Idempotency-Key").value_or("") : "";
    if (key.size() > longestKey)
        throw Refusal(
            "Something went wrong in the game. Please restart it and try again. (Error: invalid request header)");
    return key;
}

} // namespace

bool AnswerAgain(Call& call) {
    const std::string key = KeyOf(call);
    const auto served = key.empty() ? std::nullopt : call.state.Find(kind, call.UserId());
    if (!served)
        return false;
    const ValueList calls = served->At("calls").AsList();
    const auto found = std::ranges::find(calls, Value(key), [](const Value& earlier) { return earlier.Get("key"); });
    if (found == calls.end())
        return false;
    const ValueDictionary saved = call.Caller().Saved();
    for (const auto& [key, answered] : found->Get("answer").AsDictionary()) {
        // In the repeated answer, members that were added with `Game::AddMember` have their current values. All others
        // have the values of the saved answer.
        const Member* member = saved.Contains(key) ? call.state.game.FindPlayerMember(key) : nullptr;
        call.answer[key] = member ? member->complete(call.state, saved.At(key)) : answered;
    }
    return true;
}

void KeepAnswer(const Call& call) {
    const std::string key = KeyOf(call);
    // Doesn't save the answer to a login, because it contains an access token. A login can be served twice without
    // harm.
    if (key.empty() || call.answer.Contains("game_state"))
        return;
    const ValueDictionary answer, saved = call.Caller().Saved();
    for (const auto& [key, answered] : call.answer)
        answer[key] = saved.Contains(key) && call.state.game.FindPlayerMember(key) ? Value() : answered;
    std::vector<Value>& calls = ListAt(call.state.Document(kind, call.UserId()), "calls").Items();
    if (calls.size() >= callsKept)
        calls.erase(calls.begin());
    calls.push_back(ValueDictionary{{"key", key}, {"answer", answer}});
}

} // namespace LocalServer
