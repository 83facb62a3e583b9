#include "localserver/core/answered_calls.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* kind = "answered_calls";
/// How many answers are kept for each player. A client makes far fewer calls before it repeats one.
constexpr size_t callsKept = 30;
constexpr size_t longestKey = 100;

/// The call's "Idempotency-Key". Empty when it has none, or when the caller is not logged in.
std::string KeyOf(const Call& call) {
    const std::string key = call.LoggedInUser() ? call.request.Header("Idempotency-Key").value_or("") : "";
    if (key.size() > longestKey)
        throw Refusal("The key of this call is too long.");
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
        // The answer may have a default value for a member that is not saved yet, such as 0.
        const Member* member = saved.Contains(key) ? call.state.game.FindPlayerMember(key) : nullptr;
        call.answer[key] = member ? member->complete(call.state, saved.At(key)) : answered;
    }
    return true;
}

void KeepAnswer(const Call& call) {
    const std::string key = KeyOf(call);
    // A login can be served twice without harm, and its answer has an access token, which must not be saved.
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
