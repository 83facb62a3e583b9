#pragma once

#include "engine/scene/component.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/scene/interior/interior_positions.h"
#include "game/realm/scene/interior/lobby_slots.h"
#include "game/realm/scene/interior/multi_site_interior_pve_agent.h"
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

/// Decides which characters are shown inside a building, and where. These are the heroes of marches and the rivals on
/// the floors. Other players' fights on instanced floors can also be shown.
class MultiSiteInteriorAgentManager final : public Component {
public:
    /// Sets the building, so that positions on its floors can be calculated. The characters only appear after
    /// `StartUp`.
    void SetTile(RealmCoordinate building) { xy = building; }
    void StartUp(Ref<MultiSite> enteredBuilding);
    /// Removes the characters without letting them walk out.
    void Stop();

    /// Returns the current position of the march's character, or null if the march has no character here.
    std::optional<Vector3> GetWorldPositionOfMarch(RealmKey marchKey) const;
    /// Returns the position of the main character on floor `z`. This is the rival's character or, if the floor has no
    /// rival, the visiting hero. `march` is only needed for another player's instanced floor, and must be a march to
    /// this floor.
    Vector3 GetPrimaryPosition(int z, const Ref<March>& march = nullptr);
    /// Returns the position of a hero who visits the rival on floor `z`. `march` is only needed for another player's
    /// instanced floor, and must be a march to this floor.
    Vector3 GetSecondaryPosition(int z, const Ref<March>& march = nullptr);

    /// The places in the lobby, in world space. `LobbySlotsByMarchKey` maps marches to indices into this list.
    const std::vector<Vector3>& LobbyPositions() const { return lobbyPositions; }
    const LobbySlots::Assignment& LobbySlotsByMarchKey() const { return lobbySlotsByMarchKey; }
    /// This and the next function return whether the lobby has too few places for the player's marches, or for those of
    /// other players.
    bool HasHiddenPlayerRazezes() const { return hasHiddenPlayerRazezes; }
    bool HasHiddenOtherPlayerRazezes() const { return hasHiddenOtherPlayerRazezes; }

    static void Describe(Fields<MultiSiteInteriorAgentManager>& fields);

    /// Notifies observers after the marches in the building may have changed.
    SimpleObservable<> marchAgentsObservable;

protected:
    void OnCreate() override;

private:
    struct Places {
        Vector3 primary;
        Vector3 secondary;
    };
    /// Another player's march to an instanced floor that the player of this client can't see.
    struct OtherUserActivity {
        RealmKey marchKey;
        int z = 0;
    };
    using Marches = LobbySlots::MarchesByKey;

    Vector3 ToWorld(Vector3 position) const;
    /// Returns the places for the characters on floor `z`. This can assign free places to the floor. Returns null if
    /// the floor has none.
    const Places* FindPlaces(int z, const Ref<March>& march);
    std::optional<int> GetOrSetSlotIndexForZ(int z) const;
    /// Returns the place of floor `z`, as an index into `otherUserPlaces`. If the floor has no place yet, it takes a
    /// free one. Returns null if there is none, if the player can see the floor, or if the march doesn't go there.
    std::optional<int> GetOrTakePlaceForOtherPlayer(int z, const Ref<March>& march);
    bool HasValidPositions(const Ref<March>& march) { return FindPlaces(march->destinationZ, march) != nullptr; }

    void RefreshMarches();
    /// Removes the marches whose characters have no free place in the building. Returns the keys of the removed marches
    /// that are in the lobby.
    HashSet<RealmKey> RemoveHiddenMarches(Marches& marches);
    void UpdateMarchAgents(const Marches& marches, const HashSet<RealmKey>& hiddenInLobby);
    /// Shows the rivals whom other players fight on their own instanced floors.
    void UpdateRivalsFoughtByOthers(const Marches& marches);

    void OnMultiSiteUpdate(const Ref<MultiSite>& oldBuilding, const Ref<MultiSite>& newBuilding);
    /// Shows the rivals on the floors that the player can see.
    void RefreshRivals();
    /// The sites of the rivals who need a character now, by floor, and the time when the next one needs a character.
    using RivalsToShow = std::pair<Dictionary<int, Ref<Site>>, std::optional<DateTime>>;
    RivalsToShow FindRivalsToShow() const;
    MultiSiteInteriorPveAgent::Surroundings SurroundingsAt(const Places& places) const;

    /// The parent of all characters. `slotLocationConfig` contains positions in its local space.
    Handle<SceneNode> spawnTransform;
    Handle<Camera> interiorCamera;
    Handle<MultiSiteInteriorMarchAgent> playerMarchTemplate;
    Handle<MultiSiteInteriorPveAgent> pveTemplate;
    MultiSiteInteriorSlotLocationConfig slotLocationConfig;

    // The next three members contain positions in world space.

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
    /// The keys are indices into `otherUserPlaces`.
    Dictionary<int, OtherUserActivity> otherUserActivitiesByPlace;
    bool hasHiddenPlayerRazezes = false;
    bool hasHiddenOtherPlayerRazezes = false;

    // The next three members don't contain characters who are leaving the building.

    Dictionary<RealmKey, Handle<MultiSiteInteriorMarchAgent>> marchAgents;
    /// The keys are floors.
    Dictionary<int, Handle<MultiSiteInteriorPveAgent>> pveAgents;
    /// The characters of the sites on other players' instanced floors. The keys are those of the marches that go to
    /// these sites.
    Dictionary<RealmKey, Handle<MultiSiteInteriorPveAgent>> rivalsFoughtByOthers;
};

} // namespace Pellory
