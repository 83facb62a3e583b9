#include "game/realm/scene/interior/multi_site_interior_agent_manager.h"

#include "engine/camera/camera.h"
#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/core/stores/time_sync_store.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/scene/interior/multi_site_interior_march_agent.h"
#include "game/realm/scene/interior/multi_site_interior_pve_agent.h"
#include "game/realm/ui/ui_realm_service.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

constexpr int lobbySlotId = 0;

} // namespace

void MultiSiteInteriorAgentManager::OnCreate() {
    const MultiSiteInteriorSlotLocationConfig& config = slotLocationConfig;
    for (const MultiSiteInteriorSlotLocation& location : config.slotLocations) {
        if (placesBySlot.Contains(location.slotId))
            Logging::LogWarning("Duplicate slotId ({0}) detected. Slot location will be overwritten", location.slotId);
        placesBySlot.Set(location.slotId, {ToWorld(location.primaryPosition), ToWorld(location.secondaryPosition)});
        // `slotIdIsZ` means that the slot is for one floor. The other slots are for instanced floors.
        if (!location.slotIdIsZ)
            instancedSiteSlotIds.Add(location.slotId);
    }
    // The player can't see other players' instanced floors. These places are for the characters from there.
    for (size_t i = 0; i < config.otherUserInstancedActivityPrimaryPositions.size(); ++i)
        otherUserPlaces.push_back({ToWorld(config.otherUserInstancedActivityPrimaryPositions[i]),
                                   ToWorld(config.otherUserInstancedActivitySecondaryPositions.at(i))});

    const Places& lobby = placesBySlot.At(lobbySlotId);
    lobbyPositions = {lobby.primary, lobby.secondary};
    for (const Vector3 position : config.extraLobbyPositions)
        lobbyPositions.push_back(ToWorld(position));
}

Vector3 MultiSiteInteriorAgentManager::ToWorld(Vector3 position) const {
    return spawnTransform->TransformPoint(position);
}

void MultiSiteInteriorAgentManager::StartUp(Ref<MultiSite> enteredBuilding) {
    using Self = MultiSiteInteriorAgentManager;
    xy = enteredBuilding->xyCoordinate;
    // The store may have replaced the building's record since the scene was opened, so this gets the current record.
    building = RealmService::GetSiteAt(xy);
    RealmStore& store = RealmStore::Instance();
    observations.Observe(KeyIn(store.marchesInvolvingRealmCoordinate, xy), {this, &Self::RefreshMarches});
    // Unlike `Observe`, `ObserveKey` passes the old and the new record.
    observations.ObserveKey(store.sitesByCoordinateMap, xy, {this, &Self::OnMultiSiteUpdate});
    RefreshMarches();
    RefreshRivals();
}

void MultiSiteInteriorAgentManager::Stop() {
    marchRefresh.Cancel();
    pveRefresh.Cancel();
    observations.Clear();
    const auto destroyAll = [](auto& agents) {
        for (const auto& [key, agent] : agents) {
            agent->TearDown();
            agent->Node().Destroy();
        }
        agents.Clear();
    };
    destroyAll(marchAgents);
    destroyAll(pveAgents);
    destroyAll(rivalsFoughtByOthers);
    building = nullptr;
    xy = RealmCoordinate::Empty();
}

std::optional<Vector3> MultiSiteInteriorAgentManager::GetWorldPositionOfMarch(RealmKey marchKey) const {
    const Handle<MultiSiteInteriorMarchAgent> agent = marchAgents.Get(marchKey);
    return agent ? std::optional(agent->Node().Position()) : std::nullopt;
}

Vector3 MultiSiteInteriorAgentManager::GetPrimaryPosition(int z, const Ref<March>& march) {
    const Places* places = FindPlaces(z, march);
    return places ? places->primary : placesBySlot.At(lobbySlotId).primary;
}

Vector3 MultiSiteInteriorAgentManager::GetSecondaryPosition(int z, const Ref<March>& march) {
    const Places* places = FindPlaces(z, march);
    // A floor without places uses the same place in the lobby for all characters.
    return places ? places->secondary : placesBySlot.At(lobbySlotId).primary;
}

const MultiSiteInteriorAgentManager::Places* MultiSiteInteriorAgentManager::FindPlaces(int z, const Ref<March>& march) {
    if (const std::optional<int> slot = GetOrSetSlotIndexForZ(z))
        return placesBySlot.Find(*slot);
    const std::optional<int> otherUserIndex = GetOrTakePlaceForOtherPlayer(z, march);
    return otherUserIndex ? &otherUserPlaces[*otherUserIndex] : nullptr;
}

std::optional<int> MultiSiteInteriorAgentManager::GetOrSetSlotIndexForZ(int z) const {
    if (RealmService::IsZInvisibleInstancedSite(xy, z))
        return std::nullopt;
    return RealmService::IsZInstancedSite(z) ? UIRealmService::GetOrAssignSlotIndexForZ(xy, z, instancedSiteSlotIds)
                                             : std::optional(z);
}

std::optional<int> MultiSiteInteriorAgentManager::GetOrTakePlaceForOtherPlayer(int z, const Ref<March>& march) {
    // `z` may also be the floor from which the march comes. The march needs no place there any more.
    const bool isDestination = march && march->destinationZ == z;
    const bool isFloorOfOtherPlayer = RealmService::IsZInvisibleInstancedSite(xy, z);
    if (!isDestination || !isFloorOfOtherPlayer)
        return std::nullopt;
    // Each place is for one floor that only exists for other players. It has room for the floor's rival and for a
    // visiting hero. If the floor already has a place, returns this one.
    for (const auto& [place, activity] : otherUserActivitiesByPlace) {
        if (activity.z == z)
            return place;
    }
    for (int place = 0; place < std::ssize(otherUserPlaces); ++place) {
        const OtherUserActivity* activity = otherUserActivitiesByPlace.Find(place);
        const Ref<March> otherMarch = activity ? RealmStore::Instance().marches.Get(activity->marchKey) : nullptr;
        const bool isTaken = otherMarch && otherMarch->destinationZ == activity->z;
        if (isTaken)
            continue;
        otherUserActivitiesByPlace.Set(place, {march->Key(), z});
        return place;
    }
    return std::nullopt;
}

void MultiSiteInteriorAgentManager::RefreshMarches() {
    Marches marches = MultiSiteMarchUtils::GetMarchesCurrentlyInMultiSite(xy);
    lobbySlotsByMarchKey =
        LobbySlots::Assign(marches, xy, static_cast<int>(lobbyPositions.size()), lobbySlotsByMarchKey);
    // These heroes are in the lobby, but it has no place for them. Their characters go through the lobby's door,
    // whereas those of marches that have gone walk out of the building.
    const HashSet<RealmKey> hiddenInLobby = RemoveHiddenMarches(marches);
    UpdateRivalsFoughtByOthers(marches);
    UpdateMarchAgents(marches, hiddenInLobby);
    marchRefresh.Schedule(MultiSiteMarchUtils::GetNextMarchDepartureOrArrivalDateTime(xy),
                          {this, &MultiSiteInteriorAgentManager::RefreshMarches});
    marchAgentsObservable.NotifyObserversSafe();
}

HashSet<RealmKey> MultiSiteInteriorAgentManager::RemoveHiddenMarches(Marches& marches) {
    HashSet<RealmKey> hiddenInLobby;
    hasHiddenPlayerRazezes = false;
    hasHiddenOtherPlayerRazezes = false;
    marches.RemoveWhere([&](RealmKey key, const Ref<March>& march) {
        const bool isWithoutLobbyPlace = MarchExtension::IsAtLobby(*march) && !lobbySlotsByMarchKey.Contains(key);
        if (isWithoutLobbyPlace) {
            hiddenInLobby.Add(key);
            if (march->OwnedByMe())
                hasHiddenPlayerRazezes = true;
            else
                hasHiddenOtherPlayerRazezes = true;
        }
        return isWithoutLobbyPlace || !HasValidPositions(march);
    });
    return hiddenInLobby;
}

void MultiSiteInteriorAgentManager::UpdateMarchAgents(const Marches& marches, const HashSet<RealmKey>& hiddenInLobby) {
    for (const RealmKey key : marchAgents.Keys()) {
        if (marches.Contains(key))
            continue;
        const Handle<MultiSiteInteriorMarchAgent> agent = *marchAgents.Take(key);
        if (hiddenInLobby.Contains(key))
            agent->DisappearIntoLobbyAndTerminate();
        else
            agent->LeaveAndTerminate();
    }
    for (const auto& [key, march] : marches) {
        if (marchAgents.Contains(key))
            continue;
        const Handle<MultiSiteInteriorMarchAgent> agent = Instantiate(*playerMarchTemplate, spawnTransform);
        marchAgents.Set(key, agent);
        agent->Setup(key, *this,
                     {.tile = xy,
                      .entrance = ToWorld(slotLocationConfig.entrancePosition),
                      .lobbyDoor = ToWorld(slotLocationConfig.lobbyDisappearPosition),
                      .rotation = spawnTransform->Rotation(),
                      .camera = interiorCamera});
    }
    // The marches in the lobby may have received other places, so their characters must walk there.
    for (const auto& [key, agent] : marchAgents) {
        if (LobbySlots::IsForLobby(*marches.At(key), xy))
            agent->RefreshTask();
    }
}

void MultiSiteInteriorAgentManager::UpdateRivalsFoughtByOthers(const Marches& marches) {
    for (const RealmKey key : rivalsFoughtByOthers.Keys()) {
        const Ref<March> march = marches.Get(key);
        const auto siteKey = rivalsFoughtByOthers.At(key)->SiteKey();
        const bool isMarchAtSite = march && march->DestinationSiteKey() == siteKey;
        if (!isMarchAtSite)
            rivalsFoughtByOthers.Take(key).value()->LeaveAndTerminate();
    }
    for (const auto& [key, march] : marches) {
        if (rivalsFoughtByOthers.Contains(key))
            continue;
        // A march only gets such a place if it goes to an instanced floor that the player can't see. `pveAgents` is for
        // the other rivals.
        const std::optional<int> place = GetOrTakePlaceForOtherPlayer(march->destinationZ, march);
        if (!place)
            continue;
        const Handle<MultiSiteInteriorPveAgent> rival = Instantiate(*pveTemplate, spawnTransform);
        rival->SetupForMarch(key, SurroundingsAt(otherUserPlaces[*place]));
        rivalsFoughtByOthers.Set(key, rival);
    }
}

void MultiSiteInteriorAgentManager::OnMultiSiteUpdate(const Ref<MultiSite>&, const Ref<MultiSite>& newBuilding) {
    building = newBuilding;
    RefreshRivals();
}

void MultiSiteInteriorAgentManager::RefreshRivals() {
    const auto [rivalsToShow, nextSpawnTime] = FindRivalsToShow();
    for (const int z : pveAgents.Keys()) {
        const Ref<Site> site = rivalsToShow.Get(z);
        const bool isStillThere = site && site->Key() == pveAgents.At(z)->SiteKey();
        if (!isStillThere)
            pveAgents.Take(z).value()->LeaveAndTerminate();
    }
    // The order matters, because `FindPlaces` gives each new instanced floor the first free slot. A slot has one place
    // for the rival and one for a visiting hero.
    const std::vector<int> floors = building ? RealmService::GetSortedZsForMultiSite(*building) : std::vector<int>();
    for (const int z : floors) {
        const Ref<Site> site = rivalsToShow.Get(z);
        if (!site || pveAgents.Contains(z))
            continue;
        const Places* places = FindPlaces(z, /*march=*/nullptr);
        if (!places)
            continue;
        const Handle<MultiSiteInteriorPveAgent> rival = Instantiate(*pveTemplate, spawnTransform);
        rival->SetupForSite(site->Key(), SurroundingsAt(*places));
        pveAgents.Set(z, rival);
    }
    pveRefresh.Schedule(nextSpawnTime, {this, &MultiSiteInteriorAgentManager::RefreshRivals});
}

MultiSiteInteriorAgentManager::RivalsToShow MultiSiteInteriorAgentManager::FindRivalsToShow() const {
    Dictionary<int, Ref<Site>> rivalsToShow;
    std::optional<DateTime> nextSpawnTime;
    if (!building)
        return {rivalsToShow, nextSpawnTime};
    for (const auto& [z, site] : building->sitesByZCoordinate) {
        if (site->GetSiteType() != SiteType::WORLD_PVE)
            continue;
        // A permanent floor needs a slot with its own number, but an instanced floor doesn't.
        if (!placesBySlot.Contains(z) && !RealmService::IsZInstancedSite(z)) {
            Logging::LogError("Slot location missing for PVE {0} at z {1}. Skipping", site->TargetId(), z);
        } else if (!site->IsInvisible()) {
            rivalsToShow.Set(z, site);
        } else if (!site->stateExpiryTime) {
            Logging::LogError("Skipping infinite invisible PVE {0}", site->TargetId());
        } else {
            // Creates the rival's character some seconds before the site becomes visible, so that it has time to walk
            // in.
            const DateTime spawnTime = DateTime::FromUnixSeconds(*site->stateExpiryTime) -
                                       TimeSpan::FromSeconds(MultiSiteInteriorPveAgent::SPAWN_TIME_SECONDS);
            if (spawnTime > TimeSyncStore::Instance().CurrentServerTime())
                nextSpawnTime = std::min(nextSpawnTime.value_or(spawnTime), spawnTime);
            else
                rivalsToShow.Set(z, site);
        }
    }
    return {rivalsToShow, nextSpawnTime};
}

MultiSiteInteriorPveAgent::Surroundings MultiSiteInteriorAgentManager::SurroundingsAt(const Places& places) const {
    return {.ownPlace = places.primary,
            .heroPlace = places.secondary,
            .entrance = ToWorld(slotLocationConfig.pveEntrancePosition),
            .rotation = spawnTransform->Rotation()};
}

void MultiSiteInteriorAgentManager::Describe(Fields<MultiSiteInteriorAgentManager>& fields) {
    using Self = MultiSiteInteriorAgentManager;
    fields.Add("spawnTransform", &Self::spawnTransform)
        .Add("interiorCamera", &Self::interiorCamera)
        .Add("playerMarchTemplate", &Self::playerMarchTemplate)
        .Add("pveTemplate", &Self::pveTemplate)
        .Add("slotLocationConfig", &Self::slotLocationConfig);
}

const Registration multiSiteInteriorAgentManager([](TypeRegistry& types) {
    types.Add<MultiSiteInteriorAgentManager>();
});

} // namespace Pellory
