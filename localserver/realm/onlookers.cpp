#include "localserver/realm/onlookers.h"

#include "localserver/groups/crews.h"
#include "localserver/realm/city.h"
#include "localserver/realm/marches.h"
#include "runtime/text.h"

#include <algorithm>

namespace LocalServer {
namespace {

std::optional<int64_t> TargetUserOf(const ValueDictionary& record) {
    constexpr size_t placeInActivity = 2;
    if (record.Get("description").IsNull())
        return std::nullopt;
    return record.At("object_type") == Value(marchType)
               ? DetailOf(record, Detail::TargetUserId)
               : TryParse<int64_t>(Split(record.At("description").AsText(), ",").at(placeInActivity));
}

} // namespace

std::vector<int> PlayersConcerned(State& state, const Value& record) {
    if (!record.IsDictionary() || record.Get("owner_user_id").IsNull())
        return {};
    std::vector<int> concerned;
    const auto add = [&](const Player& player) {
        const bool isAround = state.IsConnected(player.Id()) && record.Get("world_id") == Value(WorldIdOf(player));
        if (isAround && std::ranges::count(concerned, player.Id()) == 0)
            concerned.push_back(player.Id());
    };
    const auto target = TargetUserOf(record.AsDictionary());
    if (target)
        add({state, static_cast<int>(*target)});
    if (record.Get("level") != Value(rallyLevel) || record.Get("object_type") == Value(SiteType::Home))
        return concerned;
    for (const Player& mate : CrewmatesOf(OwnerOf(state, record.AsDictionary())))
        add(mate);
    for (const Player& mate : target ? CrewmatesOf({state, static_cast<int>(*target)}) : std::vector<Player>())
        add(mate);
    return concerned;
}

ValueDictionary AffairsOf(const Player& player) {
    const ValueList ours{player.Id()};
    for (const Player& mate : CrewmatesOf(player))
        ours.Add(mate.Id());
    const auto isOurs = [&](const Value& userId) { return std::ranges::count(ours.Items(), userId) > 0; };

    const Value worldId = WorldIdOf(player);
    const ValueDictionary worldState = WorldStateOf(
        player.state, [&](const Whereabouts& object) { return object.worldId == worldId && isOurs(object.owner); });
    for (const char* kind : {marchesKind, activitiesKind}) {
        for (const ValueDictionary& record : AllObjects(player.state, kind)) {
            // The target may have moved to another world after the march set out.
            if (const auto target = TargetUserOf(record); target && isOurs(*target) && record.At("world_id") == worldId)
                AddToWorldState(worldState, player.state, kind, ObjectKey(record));
        }
    }
    return worldState;
}

} // namespace LocalServer
