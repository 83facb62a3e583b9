#include "localserver/common/idempotent.h"

namespace LocalServer {

PlayerHandler Idempotent(PlayerHandler handler, std::vector<std::string> membersToRefresh, std::string idParameter) {
    return [=](Call& call, const Player& player) {
        if (!call.Has(idParameter))
            throw Refusal(
                "Something went wrong in the game. Please restart it and try again. (Error: missing request ID)");
        const Value& requestId = call.Parameter(idParameter);
        // Only the latest call to each path is saved. That is enough, because a client repeats only its latest call to
        // a path.
        Value& lastCall = player.Rows("last_keyed_calls")[call.request.path];
        const bool isRepeated = lastCall.Get("key") == requestId;
        if (!isRepeated) {
            handler(call, player);
            lastCall = DictionaryRef{{"key", requestId}, {"answer", call.answer.Clone()}};
            return;
        }
        for (const auto& [member, earlierValue] : lastCall.Get("answer").AsDictionary())
            call.answer[member] = earlierValue;
        // The saved answer doesn't contain these members, because the dispatcher adds changed members to an answer only
        // after the handler has run.
        for (const std::string& member : membersToRefresh)
            call.answer[member] = player.Saved().Get(member);
    };
}

} // namespace LocalServer
