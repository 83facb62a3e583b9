#pragma once

#include "engine/scene/component.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/scene/interior/interior_positions.h"
#include "game/realm/scene/interior/lobby_slots.h"
#include "game/realm/scene/interior/timed_refresh.h"
#include "observation/observation_set.h"
#include "observation/simple_observable.h"
#include "runtime/hash_set.h"

namespace Engine {
class Camera;
}

namespace Pellory {

class MultiSiteInteriorMarchAgent;
class MultiSiteInteriorPveAgent;

/// Decides who is to be seen inside a building, and where: every march that is there, every rival on a floor, and the
/// rivals of others on floors that this player does not have.
class MultiSiteInteriorAgentManager final : public Component {
public:
    /// Its floors can be looked at from then on, although nobody is there before `StartUp`.
    void SetTile(RealmCoordinate building) { xy = building; }
    void StartUp(Ref<MultiSite> building);
    /// Everybody is gone at once.
    void Stop();

    /// Where its character is now; nothing when it has none.
    std::optional<Vector3> GetWorldPositionOfMarch(RealmKey marchKey) const;
    /// The lobby's place stands for a floor without one of its own.
    Vector3 GetPrimaryPosition(int z, const Ref<March>& march = nullptr);
    Vector3 GetSecondaryPosition(int z, const Ref<March>& march = nullptr);

    /// By world positions; a place of the lobby is an index.
    const std::vector<Vector3>& LobbyPositions() const { return lobbyPositions; }
    const LobbySlots::Assignment& LobbySlotsByMarchKey() const { return lobbySlotsByMarchKey; }
    /// Whether the lobby has no room for one of the player's marches, or of the others'.
    bool HasHiddenPlayerRazezes() const { return hasHiddenPlayerRazezes; }
    bool HasHiddenOtherPlayerRazezes() const { return hasHiddenOtherPlayerRazezes; }

    static void Describe(Fields<MultiSiteInteriorAgentManager>& fields);

    /// After every change of who is there.
    SimpleObservable<> marchAgentsObservable;

protected:
    void OnCreate() override;

private:
    struct Places {
        Vector3 primary;
        Vector3 secondary;
    };
    /// On a floor that this player does not have.
    struct OtherUserActivity {
        RealmKey marchKey;
        int z = 0;
    };
    using Marches = LobbySlots::MarchesByKey;

    Vector3 ToWorld(Vector3 position) const;
    const Places* FindPlaces(int z, const Ref<March>& march);
    std::optional<int> GetOrSetSlotIndexForZ(int z) const;
    std::optional<int> GetOrSetIndexForOtherUserInstancedActivity(int z, const Ref<March>& march);
    bool HasValidPositions(const Ref<March>& march) { return FindPlaces(march->destinationZ, march) != nullptr; }

    void RefreshMarches();
    /// Returns those who are at the lobby all the same.
    HashSet<RealmKey> RemoveHiddenMarches(Marches& marches);
    void UpdateMarchAgents(const Marches& marches, const HashSet<RealmKey>& hidden);
    void UpdateOtherUserPveAgents(const Marches& marches);

    void OnMultiSiteUpdate(const Ref<MultiSite>& oldBuilding, const Ref<MultiSite>& newBuilding);
    void RefreshPveMarches();
    Dictionary<int, Ref<Site>> GetVisiblePves(std::optional<DateTime>& next) const;
    Handle<MultiSiteInteriorPveAgent> CreatePveAgent(RealmKey key, const Places& places, bool fromSite);

    /// The parent of the characters, and the space of the places.
    Handle<SceneNode> spawnTransform;
    Handle<Camera> interiorCamera;
    Handle<MultiSiteInteriorMarchAgent> playerMarchTemplate;
    Handle<MultiSiteInteriorPveAgent> pveTemplate;
    MultiSiteInteriorSlotLocationConfig slotLocationConfig;

    // In world space.

    Dictionary<int, Places> placesBySlot;
    std::vector<Places> otherUserPlaces;
    std::vector<Vector3> lobbyPositions;
    HashSet<int> instancedSiteSlotIds;

    Ref<MultiSite> building;
    RealmCoordinate xy = RealmCoordinate::Empty();
    ObservationSet observations;
    TimedRefresh marchRefresh;
    TimedRefresh pveRefresh;

    LobbySlots::Assignment lobbySlotsByMarchKey;
    /// By the index of the shared place.
    Dictionary<int, OtherUserActivity> otherUserInstancedActivitiesByIndex;
    bool hasHiddenPlayerRazezes = false;
    bool hasHiddenOtherPlayerRazezes = false;

    // One who is on the way out is no longer among them.

    Dictionary<RealmKey, Handle<MultiSiteInteriorMarchAgent>> marchAgents;
    /// By floor.
    Dictionary<int, Handle<MultiSiteInteriorPveAgent>> pveAgents;
    /// By the march of the other player.
    Dictionary<RealmKey, Handle<MultiSiteInteriorPveAgent>> otherUserInstancedPveAgents;
};

} // namespace Pellory
