#include "localserver/chat/friends.h"

#include "localserver/chat/blocks.h"
#include "localserver/chat/notices.h"
#include "localserver/chat/private_messages.h"
#include "localserver/core/feature.h"
#include "localserver/players/profiles.h"
#include "runtime/format.h"

// Two friends follow each other. A player who follows somebody but isn't followed back has asked for friendship.

namespace LocalServer {
namespace {

constexpr const char* followedKey = "followed";
constexpr const char* followersKey = "followers";

bool Follows(const Player& player, const Player& other) {
    return !player.Row(followedKey, other.Id()).IsNull();
}

/// Writes into the player's own lists how `other` is related to the player. The player's client receives these rows
/// even if they have not changed, because `other` may have a new name.
void UpdateRelationship(const Player& player, const Player& other, bool isFollowed, bool isFollower) {
    const auto updateList = [&](const char* key, bool isListed) {
        // Version 0 makes the row differ from the saved one, so that it is sent. The server then raises the version.
        const DictionaryRef row{{"is_followed", isFollowed}, {"is_follower", isFollower}, {"row_version", 0}};
        player.Rows(key)[ToText(other.Id())] = isListed ? Value(row) : Value();
    };
    updateList(followedKey, isFollowed);
    updateList(followersKey, isFollower);
}

void SetFollows(const Player& player, const Player& other, bool follows) {
    if (Follows(player, other) == follows)
        return;
    const bool isFollowedBack = Follows(other, player);
    UpdateRelationship(player, other, follows, isFollowedBack);
    UpdateRelationship(other, player, isFollowedBack, follows);
    // Adds a notice for clients without a WebSocket, which don't receive the changed lists. They fetch the lists when
    // they find this notice in a poll.
    Notify(other, follows ? NoticeType::RelationshipAdded : NoticeType::RelationshipRemoved,
           {{"user_id", player.Id()}, {"username", player["user"].Get("username")}});
}

void Follow(const Player& player, const Player& other) {
    if (other.Id() == player.Id())
        throw Refusal("You can't add yourself. You're already your own best friend!");
    RequireMayContact(player, other);
    SetFollows(player, other, /*follows=*/true);
}

/// Makes `player` stop following `other`, and also the other way round if `isBidirectional`. If they were friends, also
/// removes their conversation.
void Unfollow(const Player& player, const Player& other, bool isBidirectional) {
    const bool wereFriends = Follows(player, other) && Follows(other, player);
    SetFollows(player, other, /*follows=*/false);
    if (isBidirectional)
        SetFollows(other, player, /*follows=*/false);
    if (wereFriends)
        ForgetConversation(player, other);
}

Player OtherUser(const Call& call) {
    return {call.state, call.Int("other_user_id")};
}

void TryForEachOtherUser(const Call& call, const std::function<void(const Player&)>& action) {
    call.TryForEach("other_user_ids", [&](int64_t id) { action({call.state, static_cast<int>(id)}); });
}

/// Returns the player's friends, and everybody with whom a request for friendship is open.
std::vector<Player> FriendsAndRequestsOf(const Player& player) {
    std::vector<Player> related;
    // "followed" and "followers" have the same keys, because `UpdateRelationship` writes to both. If a player belongs
    // to only one of the lists, their row in the other one is null.
    for (const auto& [id, row] : player.Rows(followedKey)) {
        if (!row.IsNull() || !player.Row(followersKey, id).IsNull())
            related.emplace_back(player.state, std::stoi(id));
    }
    return related;
}

std::vector<Player> FriendsOf(const Player& player) {
    std::vector<Player> friends;
    for (const auto& [id, relationship] : player.Rows(followedKey)) {
        if (relationship.Get("is_follower") == Value(true))
            friends.emplace_back(player.state, std::stoi(id));
    }
    return friends;
}

void GetOnlineFriends(Call& call, const Player& player) {
    const ListRef ids = ListAt(call.answer, "online_friend_ids");
    for (const Player& other : FriendsOf(player)) {
        if (IsOnline(other))
            ids.Add(other.Id());
    }
}

PlayerHandler HandlerForList(const char* key) {
    return [key](Call& call, const Player& player) {
        call.answer[std::string(key) + "_full"] = RowsWithUsers(call.state, player.Rows(key));
    };
}

const Feature feature([](Game& game) {
    for (const char* key : {followedKey, followersKey}) {
        game.AddMember({.key = key, .isSentByRow = true, .isInGameState = false, .forClients = RowsWithUsers});
        game.AddCall(std::string("game/relationship/get_") + key + "/", HandlerForList(key));
        game.OnLogin([key](Call& call) {
            DictionaryAt(call.answer, "game_state")[std::string(key) + "_full"] =
                RowsWithUsers(call.state, call.Caller().Rows(key));
        });
    }
    game.OnDeletedPlayer([](const Player& player) {
        for (const Player& other : FriendsAndRequestsOf(player))
            Unfollow(player, other, /*isBidirectional=*/true);
    });
    game.AddCall("game/relationship/get_online_friends/", GetOnlineFriends);
    game.AddCall("game/relationship/get_other_user_friends_count/", [](Call& call) {
        call.answer["friends_count"] = static_cast<int>(FriendsOf(OtherUser(call)).size());
    });
    game.AddCall("game/relationship/add_relationship/",
                 [](Call& call, const Player& player) { Follow(player, OtherUser(call)); });
    game.AddCall("game/relationship/add_relationships/", [](Call& call, const Player& player) {
        TryForEachOtherUser(call, [&](const Player& other) { Follow(player, other); });
    });
    game.AddCall("game/relationship/reject_relationship/", [](Call& call, const Player& player) {
        Unfollow(OtherUser(call), player, /*isBidirectional=*/false);
    });
    game.AddCall("game/relationship/break_relationship/", [](Call& call, const Player& player) {
        Unfollow(player, OtherUser(call), call.Bool("bidirectional"));
    });
    game.AddCall("game/relationship/break_relationships/", [](Call& call, const Player& player) {
        TryForEachOtherUser(call, [&](const Player& other) { Unfollow(player, other, call.Bool("bidirectional")); });
    });
    game.AddCall("game/relationship/safe_break_relationship_bidirectional/",
                 [](Call& call, const Player& player) { Unfollow(player, OtherUser(call), /*isBidirectional=*/true); });
});

} // namespace

void ShowToFriends(const Player& player) {
    for (const Player& other : FriendsAndRequestsOf(player))
        UpdateRelationship(other, player, Follows(other, player), Follows(player, other));
}

} // namespace LocalServer
