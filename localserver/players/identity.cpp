#include "localserver/chat/blocks.h"
#include "localserver/chat/friends.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/players/names.h"
#include "localserver/realm/city.h"

// The calls with which players change their name and their picture.

namespace LocalServer {
namespace {

constexpr int avatarItemType = 2;
constexpr int onlyAvatarType = 1;

/// Adds the player's name and picture to the answer, and sends them to crewmates, friends and some others. The answer
/// contains them even if they have not changed, because the client may be repeating a call whose answer was lost.
void SendIdentity(Call& call, const Player& player) {
    call.answer["user"] = player["user"];
    UpdateHome(player);
    ShowToCrew(player);
    ShowToFriends(player);
    ShowToBlockers(player);
}

void Rename(Call& call, const Player& player) {
    const Value& tokenId = World::Setting("config").Get("tutorial_rename_token_id");
    call.Expect("item_id", tokenId);
    const std::string name = RequireNewName(call, "new_name", player.Id());
    Value& currentName = player.User()["username"];
    // Charges only for a new name. A client that has lost the answer repeats the call, and the player must not pay
    // twice.
    if (currentName != Value(name)) {
        Charge(player, {RewardType::Item, tokenId.As<int>(), 1});
        currentName = name;
    }
    call.answer["user_items"] = player["user_items"];
    SendIdentity(call, player);
}

void SelectAvatar(Call& call, const Player& player) {
    const int avatarId = call.Int("avatar_id");
    const Value& avatar = World::RequireRow("items", avatarId);
    const bool mayUse =
        avatar.Get("free") == Value(true) || player.Row("user_items", avatarId).Get("count").AsOr(0) > 0;
    if (call.Int("avatar_type") != onlyAvatarType || avatar.Get("type") != Value(avatarItemType) || !mayUse)
        throw Refusal("You don't have this profile picture yet.");
    player.User()["avatar_id"] = avatarId;
    SendIdentity(call, player);
}

const Feature feature([](Game& game) {
    game.AddCall("game/user/consume_rename_token/", Rename);
    game.AddCall("game/user/select_avatar/", SelectAvatar);
});

} // namespace
} // namespace LocalServer
