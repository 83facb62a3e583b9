#include "localserver/cast/households.h"
#include "localserver/chat/walls.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/equipment/furniture.h"
#include "localserver/groups/crews.h"
#include "localserver/heroes/heroes.h"
#include "localserver/home/production.h"
#include "localserver/home/rooms.h"
#include "localserver/story/novelties.h"

// Creates the neighbours and their crews, which `data/server/neighbours.json` and `crews.json` describe.

namespace LocalServer {
namespace {

/// The id of the item "Streams". The amount that a player has of it is the number of live streams that they have
/// finished.
constexpr int liveStreamCounterItemId = 801;

/// Returns the id of the bedroom in which this hero of a neighbour lives.
int BedroomOf(int heroType) {
    constexpr int firstBedroomId = 11;
    return firstBedroomId + heroType - 1;
}

void GiveHomeAndProgress(const Player& neighbour, const Value& description) {
    // "rooms" lists the levels of the main rooms, whose lands have the ids 1, 2, 3 and so on.
    int lastLandId = 0;
    for (const Value& level : description.Get("rooms").AsList())
        SetRoomLevel(neighbour, ++lastLandId, level.As<int>());
    for (const Value& equipmentId : description.Get("furniture").AsList())
        PlaceInRoom(neighbour, AddFurniture(neighbour, equipmentId.As<int>()));
    for (const auto& [heroType, level] : description.Get("heroes").AsDictionary()) {
        const int type = std::stoi(heroType);
        Hire(neighbour, type);
        SetHeroLevel(neighbour, type, level.As<int>());
        FindOrAddHero(neighbour, type)["post_id"] = BedroomOf(type);
    }
    ResetResources(neighbour); // To the "savings" in the description.
    if (const auto finishedLiveStreams = description.Get("streams").TryAs<int64_t>())
        Grant(neighbour, {RewardType::Item, liveStreamCounterItemId, *finishedLiveStreams});
    for (const auto& [requirement, level] : description.Get("research").AsOrDefault<DictionaryRef>())
        Grant(neighbour, {RewardType::Requirement, std::stoi(requirement), level.As<int64_t>()});
    UpdateProduction(neighbour);
    UnlockDueNovelties(neighbour);
}

void CreateNeighbour(State& state, int id, const Value& description) {
    state.Document("players", id)["user"] = DictionaryRef{{"user_id", id},
                                                          {"username", description.Get("name")},
                                                          {"avatar_id", description.Get("avatar_id")},
                                                          {"avatar_type", 1}}; // There is no other type.
    const Player neighbour(state, id);
    state.game.SetUpNewPlayer(neighbour);
    GiveHomeAndProgress(neighbour, description);
    if (const auto crewId = description.Get("crew").TryAs<int>())
        JoinCrewAs(neighbour, *crewId, description.Get("role").As<CrewRole>());
    // In the description, "status" is the text of the motto.
    SetMotto(neighbour, description.Get("status").AsText());
}

/// Writes the neighbours' comments on one another's walls. All neighbours must have been created before.
void WriteOnWalls(State& state, const DictionaryRef& neighbours) {
    for (const auto& [id, description] : neighbours) {
        for (const Value& comment : description.Get("wall").AsOrDefault<ListRef>())
            WriteOnWall({state, comment.Get("from").As<int>()}, {state, std::stoi(id)},
                        comment.Get("comment").AsText());
    }
}

const Feature feature([](Game& game) {
    game.OnNewWorld([](State& state) {
        for (const auto& [id, card] : World::Setting("crews").AsDictionary())
            state.Document("crews", id)["group"] = card.DeepClone();
        const DictionaryRef neighbours = World::Setting("neighbours").AsDictionary();
        for (const auto& [id, description] : neighbours)
            CreateNeighbour(state, std::stoi(id), description);
        WriteOnWalls(state, neighbours);
    });
    // Sets the member limits of the crews in `crews.json`. In older saves, some of these crews are limited to twenty
    // members.
    game.OnStart([](State& state) {
        for (const auto& [id, card] : World::Setting("crews").AsDictionary()) {
            if (const auto crew = state.Find("crews", id))
                DictionaryAt(*crew, "group")["member_limit"] = card.Get("member_limit");
        }
    });
});

} // namespace
} // namespace LocalServer
