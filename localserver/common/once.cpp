#include "localserver/common/once.h"

namespace LocalServer {

PlayerHandler Once(PlayerHandler handler, std::vector<std::string> members) {
    return [handler = std::move(handler), members = std::move(members)](Call& call, const Player& player) {
        const std::string key = call.Text("idempotency_key");
        // A client has one key at a time for each path.
        Value& last = player.Rows("last_keyed_calls")[call.request.path];
        if (last.Get("key") != Value(key)) {
            handler(call, player);
            last = ValueDictionary{{"key", key}, {"answer", call.answer.Clone()}};
            return;
        }
        for (const auto& [member, value] : last.Get("answer").AsDictionary())
            call.answer[member] = value;
        for (const std::string& member : members)
            call.answer[member] = player.Saved().Get(member);
    };
}

} // namespace LocalServer
