#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "runtime/json.h"

// How the neighbours keep a player company: what they do about the player's calls, and what they begin.

namespace LocalServer {
namespace {

constexpr int secondsToDecide = 6;

/// What a neighbour does once a player has heard of that novelty. The rest is for the deed's call.
struct Overture {
    int noveltyId;
    int neighbourId;
    const char* path;
    const char* playerParameter;
    const char* parameters;
    /// Left out for a player who has a crew by then.
    bool isForLoners = false;
};

constexpr Overture overtures[] = {
    {911, 900002, "game/relationship/add_relationship/", "other_user_id", "{}"},
    {912, 900001, "game/message/post_user_comment/", "to_user_id",
     R"({"comment": "Welcome to the street! Your curtains are a delight."})"},
    {914, 900001, "game/group/send_invite/", "to_user_id", R"({"group_id": 1})", /*isForLoners=*/true},
    {918, 900006, "game/gift/send_gift_request/", "to_user_id",
     R"({"reward_type": 3, "reward_id": 101, "amount": 3, "message": "For when you are in a hurry."})"},
    {919, 900005, "game/ally/buy_ally/", "ally_user_id", R"({"ally_id": 1, "expected_cost": 1000})"},
};

void MakeOvertures(Call& call, const Player& player) {
    for (const Overture& overture : overtures) {
        if (overture.noveltyId != call.Int("conversation_id") || (overture.isForLoners && CrewIdOf(player)))
            continue;
        const ValueDictionary parameters = Json::Parse(overture.parameters).AsDictionary();
        parameters[overture.playerParameter] = player.Id();
        ScheduleDeed({player.state, overture.neighbourId}, 0, overture.path, parameters);
    }
}

/// For whoever has just joined, which takes no word of the leader's in an open crew.
void WelcomeToCrew(Call& call, const Player& player) {
    const auto crewId = CrewIdOf(player);
    if (!crewId)
        return;
    for (const Player& member : MembersOf(call.state, *crewId)) {
        if (IsNeighbour(member) && RoleOf(member) == CrewRole::Leader)
            ScheduleDeed(
                member, secondsToDecide, "game/message/v2/send_group_chat/",
                {{"group_id", *crewId}, {"message", "Look who is here! Welcome, we have kept you a chair 🪑"}});
    }
}

void AcceptFriendship(Call& call, const Player& player) {
    const Player other(call.state, call.Int("other_user_id"));
    if (IsNeighbour(other))
        ScheduleDeed(other, secondsToDecide, "game/relationship/add_relationship/", {{"other_user_id", player.Id()}});
}

void AdmitApplicant(Call& call, const Player& player) {
    const int crewId = call.Int("group_id");
    if (CrewIdOf(player) == crewId)
        return;
    for (const Player& member : MembersOf(call.state, crewId)) {
        if (IsNeighbour(member) && RoleOf(member) == CrewRole::Leader)
            ScheduleDeed(member, secondsToDecide, "game/group/accept_join/",
                         {{"group_id", crewId}, {"member_id", player.Id()}});
    }
}

/// By a neighbour who has no crew.
void ApplyToNewCrew(Call&, const Player& player) {
    for (const auto& [id, description] : World::Setting("neighbours").AsDictionary()) {
        const Player neighbour(player.state, std::stoi(id));
        if (neighbour.Saved().Get("group_info").IsNull())
            return ScheduleDeed(neighbour, secondsToDecide, "game/group/request_join/",
                                {{"group_id", CrewIdOf(player)}});
    }
}

const Feature feature([](Game& game) {
    game.AddReaction("game/conversation/complete_conversation/", MakeOvertures);
    game.AddReaction("game/relationship/add_relationship/", AcceptFriendship);
    game.AddReaction("game/group/request_join/", AdmitApplicant);
    for (const char* path : {"game/group/request_join/", "game/group/accept_invite/"})
        game.AddReaction(path, WelcomeToCrew);
    game.AddReaction("game/group/create_group/", ApplyToNewCrew);
});

} // namespace
} // namespace LocalServer
