#include "localserver/common/once.h"

namespace LocalServer {

PlayerHandler Once(PlayerHandler handler, std::vector<std::string> members, std::string key) {
    return [=](Call& call, const Player& player) {
        if (!call.Has(key))
            throw Refusal(
                "Something went wrong in the game. Please restart it and try again. (Error: missing request ID)");
        const Value& value = call.Parameter(key);
        // Only the latest call to each path is saved. That is enough, because a client repeats only its latest call to
        // a path.
        Value& last = player.Rows("last_keyed_calls")[call.request.path];
        if (last.Get("key") != value) {
            handler(call, player);
            last = ValueDictionary{{"key", value}, {"answer", call.answer.Clone()}};
            return;
        }
        for (const auto& [member, answered] : last.Get("answer").AsDictionary())
            call.answer[member] = answered;
        for (const std::string& member : members)
            call.answer[member] = player.Saved().Get(member);
    };
}

} // namespace LocalServer
