#include "localserver/cast/deeds.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/story/tutorial.h"
#include "runtime/json.h"

// How the neighbours keep a player company: what they do about the player's calls, and what they begin.

namespace LocalServer {
namespace {

constexpr int secondsBetweenOvertures = 120;
constexpr int secondsToDecide = 6;
constexpr int livingRoomId = 1;

/// What a neighbour once does for each player whose Living Room has that level. The rest is for the deed's call.
struct Overture {
    int livingRoom;
    int neighbourId;
    const char* path;
    const char* playerParameter;
    const char* parameters;
    /// Left out for a player who has a crew by then.
    bool isForLoners = false;
};

/// One at a time, in this order.
constexpr Overture overtures[] = {
    {1, 900002, "game/relationship/add_relationship/", "other_user_id", "{}"},
    {1, 900001, "game/message/post_user_comment/", "to_user_id",
     R"({"comment": "Welcome to the street! Your curtains are a delight."})"},
    {2, 900001, "game/group/send_invite/", "to_user_id", R"({"group_id": 1})", /*isForLoners=*/true},
    {3, 900006, "game/gift/send_gift_request/", "to_user_id",
     R"({"reward_type": 3, "reward_id": 101, "amount": 3, "message": "For when you are in a hurry."})"},
    {3, 900005, "game/ally/buy_ally/", "ally_user_id", R"({"ally_id": 1, "expected_cost": 1000})"},
    {3, 900007, "game/gift/send_gift_request/", "to_user_id",
     R"({"reward_type": 4, "reward_id": 2002, "reward_instance_id": 16, "amount": 1,
         "message": "It takes up half my room, and you have the space."})"},
};

void MakeNextOverture(const Player& player) {
    Value& made = player["overtures_made"];
    const auto next = made.AsOr<size_t>(0);
    if (next >= std::size(overtures))
        return;
    const Overture& overture = overtures[next];
    if (player.Row("user_lands", livingRoomId).Get("building_level").AsOr(0) < overture.livingRoom)
        return;
    made = next + 1;
    if (overture.isForLoners && CrewIdOf(player))
        return;
    const ValueDictionary parameters = Json::Parse(overture.parameters).AsDictionary();
    parameters[overture.playerParameter] = player.Id();
    ScheduleDeed({player.state, overture.neighbourId}, 0, overture.path, parameters);
}

void MakeOvertures(State& state) {
    for (const std::string& id : state.Ids("players")) {
        if (!state.IsConnected(std::stoi(id)))
            continue;
        if (const Player player(state, std::stoi(id)); HasCompletedTutorial(player))
            MakeNextOverture(player);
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
    game.AddRecurringEvent("overtures", secondsBetweenOvertures, MakeOvertures);
    game.AddReaction("game/relationship/add_relationship/", AcceptFriendship);
    game.AddReaction("game/group/request_join/", AdmitApplicant);
    game.AddReaction("game/group/create_group/", ApplyToNewCrew);
});

} // namespace
} // namespace LocalServer
