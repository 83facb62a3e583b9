/*
 * Answers calls by filling the "world_state" member of the answer with objects of the city. Polls
 * by area go through `StateOfSegments`, which filters objects by world and segment, while calls
 * about a single object go through `AddToWorldState` with a key of type and id. `GetRival` and
 * `GetJob` also describe the site itself, if it still exists. The `feature` at the end binds each
 * handler to its path, and two factories build the handlers that differ only in the kind of object
 * and the names of parameters.
 */
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/realm/city.h"
#include "localserver/realm/onlookers.h"
#include "runtime/format.h"

#include <algorithm>

// This file has the calls with which clients poll the city, or ask about single objects.

namespace LocalServer {
namespace {

// An object passes if it is in the player's world and shares at least one segment with the wanted
// ones. For example, an object in segments 3 and 4 matches a request for 4 and 9. An empty request
// matches nothing. Neither list has to be sorted.
DictionaryRef StateOfSegments(const Player& player, const std::vector<int>& wantedSegments) {
    return WorldStateOf(player.state, [&, worldId = Value(WorldIdOf(player))](const Whereabouts& object) {
        return object.worldId == worldId &&
               std::ranges::find_first_of(object.segments, wantedSegments) != object.segments.end();
    });
}

void PollSegments(Call& call, const Player& player) {
    std::vector<int> segments;
    for (const int64_t id : call.Longs("segment_ids"))
        segments.push_back(static_cast<int>(id));
    if (call.Bool("include_server_determined_segments")) {
        // The id of a home is the id of its player. Without a home, only the segments that the
        // client named are answered.
        if (const auto home = FindObject(call.state, sitesKind, {SiteType::Home, player.Id()})) {
            const Tile tile{home->At("x").As<int>(), home->At("y").As<int>()};
            const int segmentOfHome = SegmentsBetween(tile, tile).front();
            // The client may have named this segment already. A duplicate changes nothing, because
            // the filter needs just one match and the loop below writes the same key again.
            segments.push_back(segmentOfHome);
        }
    }
    const DictionaryRef worldState = StateOfSegments(player, segments);
    // Clients must know which segments this answer covers, even if there is nothing in them. The objects themselves are
    // in other members.
    for (const int id : segments)
        DictionaryAt(worldState, "segments")[ToText(id)] = DictionaryRef();
    call.answer["world_state"] = worldState;
}

void PollStateOfCrew(Call& call, const Player& player) {
    call.answer["world_state"] = WorldStateOfCrew(player);
}

void GetTile(Call& call, const Player& player) {
    const Tile tile{call.Int("x"), call.Int("y")};
    // The answer covers the whole segments that contain the tile, so it can include objects on
    // neighbouring tiles.
    call.answer["world_state"] = StateOfSegments(player, SegmentsBetween(tile, tile));
}

void GetCity(Call& call, const Player& player) {
    call.answer["user_city"] = player["user_city"];
    call.answer["world_state"] = WorldStateOf(player);
}

/// Answers with the player's sites, marches and activities in the city, and with the march or activity that the call
/// names. If that one has ended, the answer contains null for it.
void GetUserState(Call& call, const Player& player) {
    const ObjectKey key(call.Int("object_type"), call.Long("object_id"));
    const DictionaryRef worldState = WorldStateOf(player);
    // Every type other than `marchType` is looked up among the activities. This comes after
    // `WorldStateOf`, as it adds to that result.
    AddToWorldState(worldState, call.state, key.type == marchType ? marchesKind : activitiesKind, key);
    call.answer["world_state"] = worldState;
}

// The returned handler outlives this call and keeps only copies of the pointers, so pass string
// literals or other text that lives as long as the handler.
Handler HandlerForObject(const char* kind, const char* typeParameter, const char* idParameter) {
    return [=](Call& call) {
        AddToWorldState(DictionaryAt(call.answer, "world_state"), call.state, kind,
                        {call.Int(typeParameter), call.Long(idParameter)});
    };
}

Handler HandlerForObjects(const char* kind, const char* listParameter) {
    return [=](Call& call) {
        const DictionaryRef worldState = DictionaryAt(call.answer, "world_state");
        for (const ObjectKey& key : KeysIn(call, listParameter))
            AddToWorldState(worldState, call.state, kind, key);
    };
}

void GetRival(Call& call) {
    const ObjectKey key(SiteType::Rival, call.Long("pve_instance_id"));
    AddToWorldState(DictionaryAt(call.answer, "world_state"), call.state, sitesKind, key);
    // The summary is left out if the site is gone, so clients must rely on "world_state" then.
    if (const auto site = FindObject(call.state, sitesKind, key))
        call.answer["pve_instance"] =
            DictionaryRef{{"pve_id", DefinitionIdOf(*site)}, {"instance_id", key.id}, {"hitpoints", HealthOf(*site)}};
}

void GetJob(Call& call) {
    const ObjectKey key(SiteType::Job, call.Long("resource_node_instance_id"));
    // If the job has ended, this tells the client so.
    AddToWorldState(DictionaryAt(call.answer, "world_state"), call.state, sitesKind, key);
    const auto site = FindObject(call.state, sitesKind, key);
    if (!site)
        return;
    // The site holds only the id of its definition and its own amount. The kind of reward comes
    // from the definition's row, which is read only after the site is known to exist.
    const Value& job = World::RequireRow("resource_nodes", DefinitionIdOf(*site).As<int>());
    call.answer["resource_node_instance"] = DictionaryRef{{"resource_node_id", DefinitionIdOf(*site)},
                                                          {"instance_id", key.id},
                                                          {"reward_type", job.Get("reward_type")},
                                                          {"reward_id", job.Get("reward_id")},
                                                          {"amount", site->At("size")}};
    call.answer["reward_descriptions"] = job.Get("reward_descriptions");
}

const Feature feature([](Game& game) {
    game.AddCall("game/nonessential/poll_segments_realm_state", PollSegments);
    game.AddCall("game/nonessential/poll_clan_realm_state/", PollStateOfCrew);
    game.AddCall("game/nonessential/world_user_state/", GetUserState);
    game.AddCall("game/nonessential/get_user_march", HandlerForObject(marchesKind, "march_type", "march_id"));
    game.AddCall("game/nonessential/get_user_marches", HandlerForObjects(marchesKind, "march_type_id_list"));
    game.AddCall("game/nonessential/get_user_activity",
                 HandlerForObject(activitiesKind, "activity_type", "activity_id"));
    game.AddCall("game/nonessential/get_user_activities", HandlerForObjects(activitiesKind, "activity_type_id_list"));
    game.AddCall("game/nonessential/get_world_pve_instance", GetRival);
    game.AddCall("game/nonessential/get_resource_node_instance", GetJob);
    game.AddCall("game/world/get_world_state_by_coordinates", GetTile);
    game.AddCall("game/world/get_user_city", GetCity);
});

} // namespace
} // namespace LocalServer
