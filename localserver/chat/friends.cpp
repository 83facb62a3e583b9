#include "localserver/chat/blocks.h"
#include "localserver/chat/notices.h"
#include "localserver/core/feature.h"
#include "localserver/players/profiles.h"
#include "runtime/text.h"

// Friends follow each other. Whoever follows without being followed has asked for friendship.

namespace LocalServer {
namespace {

constexpr const char* followedKey = "followed";
constexpr const char* followersKey = "followers";

bool Follows(const Player& player, const Player& other) {
    return !player.Row(followedKey, other.Id()).IsNull();
}

/// How `other` stands with the player, in the player's own lists.
void Write(const Player& player, const Player& other, bool isFollowed, bool isFollower) {
    const Value& user = other.Saved().Get("user");
    const auto write = [&](const char* key, bool isListed) {
        const ValueDictionary record{{"user_id", other.Id()},
                                     {"username", user.Get("username")},
                                     {"avatar_type", user.Get("avatar_type")},
                                     {"avatar_id", user.Get("avatar_id")},
                                     {"is_followed", isFollowed},
                                     {"is_follower", isFollower},
                                     {"row_version", 1}};
        player.Rows(key)[ToText(other.Id())] = isListed ? Value(record) : Value();
    };
    write(followedKey, isFollowed);
    write(followersKey, isFollower);
}

void SetFollows(const Player& player, const Player& other, bool follows) {
    if (Follows(player, other) == follows)
        return;
    const bool isFollowedBack = Follows(other, player);
    Write(player, other, follows, isFollowedBack);
    Write(other, player, isFollowedBack, follows);
    // On it a client without a socket asks for its lists.
    Notify(other, follows ? NoticeType::RelationshipAdded : NoticeType::RelationshipRemoved,
           {{"user_id", player.Id()}, {"username", player["user"].Get("username")}});
}

void Add(const Player& player, const Player& other) {
    if (other.Id() == player.Id())
        throw Refusal("You are your own best friend already.");
    RequireContact(player, other);
    SetFollows(player, other, true);
}

void Break(const Player& player, const Player& other, bool isBidirectional) {
    SetFollows(player, other, false);
    if (isBidirectional)
        SetFollows(other, player, false);
}

Player OtherUser(const Call& call) {
    return {call.state, call.Int("other_user_id")};
}

std::vector<Player> OtherUsers(const Call& call) {
    std::vector<Player> users;
    for (const int64_t id : call.Longs("other_user_ids"))
        users.emplace_back(call.state, static_cast<int>(id));
    return users;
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
    const ValueList ids = ListAt(call.answer, "online_friend_ids");
    for (const Player& other : FriendsOf(player)) {
        if (IsOnline(other))
            ids.Add(other.Id());
    }
}

PlayerHandler AnswerWithAll(const char* key) {
    return [key](Call& call, const Player& player) { call.answer[std::string(key) + "_full"] = player.Rows(key); };
}

const Feature feature([](Game& game) {
    for (const char* key : {followedKey, followersKey}) {
        game.AddMember({.key = key, .isSentByRow = true, .isInGameState = false});
        game.AddCall(std::string("game/relationship/get_") + key + "/", AnswerWithAll(key));
        game.OnLogin([key](Call& call) {
            DictionaryAt(call.answer, "game_state")[std::string(key) + "_full"] = call.Caller().Rows(key);
        });
    }
    game.AddCall("game/relationship/get_online_friends/", GetOnlineFriends);
    game.AddCall("game/relationship/get_other_user_friends_count/", [](Call& call) {
        call.answer["friends_count"] = static_cast<int>(FriendsOf(OtherUser(call)).size());
    });
    game.AddCall("game/relationship/add_relationship/",
                 [](Call& call, const Player& player) { Add(player, OtherUser(call)); });
    game.AddCall("game/relationship/add_relationships/", [](Call& call, const Player& player) {
        for (const Player& other : OtherUsers(call))
            Add(player, other);
    });
    game.AddCall("game/relationship/reject_relationship/",
                 [](Call& call, const Player& player) { SetFollows(OtherUser(call), player, false); });
    game.AddCall("game/relationship/break_relationship/",
                 [](Call& call, const Player& player) { Break(player, OtherUser(call), call.Bool("bidirectional")); });
    game.AddCall("game/relationship/break_relationships/", [](Call& call, const Player& player) {
        for (const Player& other : OtherUsers(call))
            Break(player, other, call.Bool("bidirectional"));
    });
    game.AddCall("game/relationship/safe_break_relationship_bidirectional/",
                 [](Call& call, const Player& player) { Break(player, OtherUser(call), true); });
});

} // namespace
} // namespace LocalServer
