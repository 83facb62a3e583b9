#include "game/realm/scene/interior/lobby_slots.h"

#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "runtime/sort.h"

#include <algorithm>
#include <set>

namespace Pellory {
namespace {

using Marches = std::vector<Ref<March>>;

/// Returns the marches in the lobby that are fighting, or that another march in the building is targeting.
Marches FindOpponents(const Marches& lobbyMarches, const HashSet<int64_t>& attackedMarchIds) {
    Marches opponents = lobbyMarches;
    std::erase_if(opponents, [&](const Ref<March>& march) {
        return !RealmService::GetCombatInvolvingMarchAtDestination(*march) &&
               !attackedMarchIds.Contains(march->objectId);
    });
    return opponents;
}

/// Chooses the march for the first place in the lobby. The first criterion that differs between two marches decides.
Ref<March> PickPrimary(const Marches& opponents, const HashSet<int64_t>& attackedMarchIds) {
    return *std::ranges::min_element(opponents, {}, [&](const Ref<March>& march) {
        return std::tuple(!RealmService::GetCombatInvolvingMarchAtDestination(*march),
                          !attackedMarchIds.Contains(march->objectId), !march->OwnedByMe(), march->arrivalTime);
    });
}

/// Chooses the march for the second place in the lobby, next to `primary`. Prefers a march that attacks `primary` or is
/// attacked by it, and otherwise takes the march that arrived first. If this is `primary` itself, it gets the second
/// place, and the first place stays empty.
Ref<March> PickSecondary(const Marches& opponents, const March& primary) {
    return *std::ranges::min_element(opponents, {}, [&](const Ref<March>& march) {
        const bool isRelated =
            MarchExtension::IsTargetingMarch(*march, primary) || MarchExtension::IsTargetingMarch(primary, *march);
        return std::pair(!isRelated, march->arrivalTime);
    });
}

} // namespace

bool LobbySlots::IsForLobby(const March& march, RealmCoordinate building) {
    return MarchExtension::IsAtLobby(march) ||
           (march.TargetType() == SiteType::LOBBY && MarchExtension::GetDestinationCoordinate(march) == building);
}

LobbySlots::Assignment LobbySlots::Assign(const MarchesByKey& marchesInInterior, RealmCoordinate building,
                                          int placeCount, const Assignment& previous) {
    HashSet<int64_t> attackedMarchIds;
    Marches lobbyMarches;
    for (const auto& [key, march] : marchesInInterior) {
        if (const std::optional<int64_t> target = march->TargetMarchId())
            attackedMarchIds.Add(*target);
        if (IsForLobby(*march, building))
            lobbyMarches.push_back(march);
    }

    std::set<int> freePlaces;
    for (int place = 0; place < placeCount; ++place)
        freePlaces.insert(place);
    Assignment assigned;
    // At `PRIMARY` and `SECONDARY`, two marches can fight with each other. Before the fight, `primary` and `secondary`
    // can be the same march, which then only gets `SECONDARY`.
    if (const auto opponents = FindOpponents(lobbyMarches, attackedMarchIds); !opponents.empty()) {
        const Ref<March> primary = PickPrimary(opponents, attackedMarchIds);
        assigned.Set(primary->Key(), PRIMARY);
        const Ref<March> secondary = PickSecondary(opponents, *primary);
        assigned.Set(secondary->Key(), SECONDARY);
        freePlaces.erase(PRIMARY);
        freePlaces.erase(SECONDARY);
    }

    Marches others = lobbyMarches;
    std::erase_if(others, [&](const Ref<March>& march) { return assigned.Contains(march->Key()); });
    // The player's own marches come first, and then those that arrived first.
    SortBy(others, [](const Ref<March>& march) { return std::pair(!march->OwnedByMe(), march->arrivalTime); });
    others.resize(std::min(others.size(), freePlaces.size()));
    for (const Ref<March>& march : others) {
        const int* previousPlace = previous.Find(march->Key());
        const bool keepsPlace = previousPlace && freePlaces.erase(*previousPlace) > 0;
        if (keepsPlace)
            assigned.Set(march->Key(), *previousPlace);
    }
    for (const Ref<March>& march : others) {
        if (!assigned.Contains(march->Key()))
            assigned.Set(march->Key(), freePlaces.extract(freePlaces.begin()).value());
    }
    return assigned;
}

} // namespace Pellory
