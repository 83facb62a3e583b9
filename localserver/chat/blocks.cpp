#include "localserver/chat/blocks.h"

#include "localserver/core/feature.h"
#include "localserver/players/profiles.h"
#include "runtime/text.h"

namespace LocalServer {
namespace {

constexpr const char* blockedKey = "blocked_users";

bool HasBlocked(const Player& player, const Player& other) {
    return !player.Row(blockedKey, other.Id()).IsNull();
}

void SetBlocked(Call& call, const Player& player) {
    const Player other(call.state, call.Int("blocked_user_id"));
    if (other.Id() == player.Id())
        throw Refusal("You cannot block yourself.");
    player.Rows(blockedKey)[ToText(other.Id())] = call.Bool("blocked") ? Value(ValueDictionary()) : Value();
}

const Feature feature([](Game& game) {
    game.AddMember({.key = blockedKey, .complete = WithUsers});
    game.AddCall("game/message/v2/set_blocked_user/", SetBlocked);
    game.AddCall("game/message/v2/get_blocked_users/", [](Call& call, const Player& player) {
        call.answer[blockedKey] = WithUsers(call.state, player.Rows(blockedKey));
    });
});

} // namespace

void RequireContact(const Player& player, const Player& other) {
    if (HasLeft(other))
        throw Refusal("That player has left for good.");
    if (HasBlocked(player, other))
        throw Refusal("You have blocked that player.");
    if (HasBlocked(other, player))
        throw Refusal("That player does not want to hear from you.");
}

} // namespace LocalServer
