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
        // The rival or the owner of the site stands at the primary position, and a visitor at the secondary one.
        placesBySlot.Set(location.slotId, {ToWorld(location.primaryPosition), ToWorld(location.secondaryPosition)});
        // `slotIdIsZ` means that the slot is for one floor. Each instanced floor takes one of the other slots.
        if (!location.slotIdIsZ)
            instancedSiteSlotIds.Add(location.slotId);
    }
    // The player can't see other players' instanced floors. Fights there are shown at these places instead.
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
    observations.ObserveKey(store.sitesByCoordinateMap, xy, {this, &Self::OnMultiSiteUpdate});
    RefreshMarches();
    RefreshPveMarches();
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
    destroyAll(rivalsByOtherUserMarch);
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
    // `z` may also be the floor from which the march comes. Nothing happens there any more, so it needs no place.
    const bool isDestination = march && march->destinationZ == z;
    if (!isDestination || !RealmService::IsZInvisibleInstancedSite(xy, z))
        return std::nullopt;
    // A floor keeps its place, because its rival already stands there.
    for (const auto& [index, activity] : otherUserInstancedActivitiesByIndex) {
        if (activity.z == z)
            return index;
    }
    for (int index = 0; index < std::ssize(otherUserPlaces); ++index) {
        const OtherUserActivity* activity = otherUserInstancedActivitiesByIndex.Find(index);
        // The place of another activity is free again when the march to it has ended or gone elsewhere.
        const Ref<March> otherMarch = activity ? RealmStore::Instance().marches.Get(activity->marchKey) : nullptr;
        const bool isTaken = otherMarch && otherMarch->destinationZ == activity->z;
        if (isTaken)
            continue;
        otherUserInstancedActivitiesByIndex.Set(index, {march->Key(), z});
        return index;
    }
    return std::nullopt;
}

void MultiSiteInteriorAgentManager::RefreshMarches() {
    Marches marches = MultiSiteMarchUtils::GetMarchesCurrentlyInMultiSite(xy);
    lobbySlotsByMarchKey =
        LobbySlots::Assign(marches, xy, static_cast<int>(lobbyPositions.size()), lobbySlotsByMarchKey);
    const HashSet<RealmKey> hiddenInLobby = RemoveHiddenMarches(marches);
    UpdateRivalsOfOtherUsers(marches);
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
    // The heroes of these marches go through the lobby's door. Other heroes without a place leave the building.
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
                     {.building = xy,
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

void MultiSiteInteriorAgentManager::UpdateRivalsOfOtherUsers(const Marches& marches) {
    for (const RealmKey key : rivalsByOtherUserMarch.Keys()) {
        const Ref<March> march = marches.Get(key);
        const auto siteKey = rivalsByOtherUserMarch.At(key)->SiteKey();
        const bool isMarchAtSite = march && march->DestinationSiteKey() == siteKey;
        if (!isMarchAtSite)
            rivalsByOtherUserMarch.Take(key).value()->LeaveAndTerminate();
    }
    for (const auto& [key, march] : marches) {
        if (rivalsByOtherUserMarch.Contains(key))
            continue;
        // Only a march to another player's instanced floor gets such a place. Its rival stands opposite the hero.
        const std::optional<int> place = GetOrTakePlaceForOtherPlayer(march->destinationZ, march);
        if (!place)
            continue;
        const Handle<MultiSiteInteriorPveAgent> rival = Instantiate(*pveTemplate, spawnTransform);
        rival->SetupForMarch(key, PlacesAndEntrance(otherUserPlaces[*place]));
        rivalsByOtherUserMarch.Set(key, rival);
    }
}

void MultiSiteInteriorAgentManager::OnMultiSiteUpdate(const Ref<MultiSite>&, const Ref<MultiSite>& newBuilding) {
    building = newBuilding;
    RefreshPveMarches();
}

// Creates and removes the characters of the rivals, who need no march to come here.
void MultiSiteInteriorAgentManager::RefreshPveMarches() {
    std::optional<DateTime> nextSpawnTime;
    const Dictionary<int, Ref<Site>> pvesToShow = GetPvesToShow(nextSpawnTime);
    for (const int z : pveAgents.Keys()) {
        const Ref<Site> site = pvesToShow.Get(z);
        const bool isStillThere = site && site->Key() == pveAgents.At(z)->SiteKey();
        if (!isStillThere)
            pveAgents.Take(z).value()->LeaveAndTerminate();
    }
    // The order matters, because each instanced floor takes the first free slot.
    const std::vector<int> floors = building ? RealmService::GetSortedZsForMultiSite(*building) : std::vector<int>();
    for (const int z : floors) {
        const Ref<Site> site = pvesToShow.Get(z);
        if (!site || pveAgents.Contains(z))
            continue;
        const Places* places = FindPlaces(z, /*march=*/nullptr);
        if (!places)
            continue;
        const Handle<MultiSiteInteriorPveAgent> rival = Instantiate(*pveTemplate, spawnTransform);
        rival->SetupForSite(site->Key(), PlacesAndEntrance(*places));
        pveAgents.Set(z, rival);
    }
    pveRefresh.Schedule(nextSpawnTime, {this, &MultiSiteInteriorAgentManager::RefreshPveMarches});
}

Dictionary<int, Ref<Site>> MultiSiteInteriorAgentManager::GetPvesToShow(std::optional<DateTime>& nextSpawnTime) const {
    Dictionary<int, Ref<Site>> pvesToShow;
    if (!building)
        return pvesToShow;
    for (const auto& [z, site] : building->sitesByZCoordinate) {
        if (site->GetSiteType() != SiteType::WORLD_PVE)
            continue;
        if (!placesBySlot.Contains(z) && !RealmService::IsZInstancedSite(z)) {
            Logging::LogError("Slot location missing for PVE {0} at z {1}. Skipping", site->TargetId(), z);
        } else if (!site->IsInvisible()) {
            pvesToShow.Set(z, site);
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
                pvesToShow.Set(z, site);
        }
    }
    return pvesToShow;
}

MultiSiteInteriorPveAgent::Surroundings MultiSiteInteriorAgentManager::PlacesAndEntrance(const Places& places) const {
    return {.primary = places.primary,
            .secondary = places.secondary,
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
