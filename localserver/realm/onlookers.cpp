#include "localserver/realm/onlookers.h"

#include "localserver/groups/crews.h"
#include "localserver/realm/city.h"
#include "localserver/realm/marches.h"
#include "runtime/text.h"

#include <algorithm>

namespace LocalServer {
namespace {

std::optional<int64_t> TargetUserOf(const DictionaryRef& record) {
    if (record.Get("description").IsNull())
        return std::nullopt;
    if (record.At("object_type") == Value(marchType))
        return DetailOf(record, Detail::TargetUserId);
    // The "description" of an activity has fewer details than that of a march; see `AddActivity`.
    constexpr size_t targetUserIndex = 2;
    return TryParse<int64_t>(Split(record.At("description").AsText(), ",").at(targetUserIndex));
}

} // namespace

std::vector<int> OtherPlayersToNotify(State& state, const Value& record) {
    if (!record.IsDictionary() || record.Get("owner_user_id").IsNull())
        return {};
    // Clients that show this part of the city are notified anyway. The players below may not see it.
    std::vector<int> userIds;
    const auto addIfOnline = [&](const Player& player) {
        const bool isOnlineHere = state.IsConnected(player.Id()) && record.Get("world_id") == Value(WorldIdOf(player));
        if (isOnlineHere && std::ranges::count(userIds, player.Id()) == 0)
            userIds.push_back(player.Id());
    };
    const auto target = TargetUserOf(record.AsDictionary());
    if (target)
        addIfOnline({state, static_cast<int>(*target)});
    // Only compares the "level" of a march, a fight or a `RallyMeeting`. For other objects, it has another meaning.
    const Value& type = record.Get("object_type");
    const bool isMarchOrFight =
        type == Value(marchType) || type == Value(ActivityType::Fight) || type == Value(ActivityType::RallyMeeting);
    if (!isMarchOrFight || record.Get("level") != Value(rallyLevel))
        return userIds;
    for (const Player& mate : CrewmatesOf(OwnerOf(state, record.AsDictionary())))
        addIfOnline(mate);
    for (const Player& mate : target ? CrewmatesOf({state, static_cast<int>(*target)}) : std::vector<Player>())
        addIfOnline(mate);
    return userIds;
}

DictionaryRef WorldStateOfCrew(const Player& player) {
    const ListRef crewUserIds{player.Id()};
    for (const Player& mate : CrewmatesOf(player))
        crewUserIds.Add(mate.Id());
    const auto isInCrew = [&](const Value& userId) { return std::ranges::count(crewUserIds.Items(), userId) > 0; };

    const Value worldId = WorldIdOf(player);
    const DictionaryRef worldState = WorldStateOf(
        player.state, [&](const Whereabouts& object) { return object.worldId == worldId && isInCrew(object.owner); });
    for (const char* kind : {marchesKind, activitiesKind}) {
        for (const DictionaryRef& record : AllObjects(player.state, kind)) {
            // Also adds what targets the player or a crewmate. Leaves out what happens in other worlds, for example at
            // a crewmate's former home.
            if (const auto target = TargetUserOf(record);
                target && isInCrew(*target) && record.At("world_id") == worldId)
                AddToWorldState(worldState, player.state, kind, ObjectKey(record));
        }
    }
    return worldState;
}

} // namespace LocalServer
