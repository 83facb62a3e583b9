#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "game/realm/records/realm_key.h"
#include "observation/observation_set.h"
#include "runtime/date_time.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class InteriorCharacterAgent;
struct InteriorCharacterAgentTask;
struct March;
struct Site;
struct WorldPve;

/// The character of a site inside a building: a rival, or somebody with whom heroes work together. Usually, the
/// character is created for its site. On another player's instanced floor, this player can't see the site, so the
/// character is created for the march of the other player.
class MultiSiteInteriorPveAgent final : public Component {
public:
    /// The character begins to walk into the building this long before its site becomes visible.
    static constexpr float SPAWN_TIME_SECONDS = 4;
    static constexpr const char* FALLBACK_DRAMA_ADDRESS = "Heroes/NoisyNeighbour/Character";
    static constexpr const char* FALLBACK_COLLAB_ADDRESS = "Heroes/PushySalesman/Character";

    /// Positions in the building, in world space: `ownPlace` is where this character stands, `heroPlace` where the
    /// visiting hero stands, and `entrance` where this character walks in and out.
    struct Surroundings {
        Vector3 ownPlace;
        Vector3 heroPlace;
        Vector3 entrance;
        Quaternion rotation;
    };

    void SetupForSite(RealmKey key, Surroundings newSurroundings);
    /// Sets up a character whose site is on another player's instanced floor. `marchKey` is the key of that player's
    /// march to it.
    void SetupForMarch(RealmKey marchKey, Surroundings newSurroundings);
    std::optional<RealmKey> SiteKey() const { return siteKey; }
    /// Makes the character leave, and then destroys it.
    void LeaveAndTerminate();
    /// Removes the character's model immediately. The caller must destroy the node.
    void TearDown();

    void OnTap();

    static void Describe(Fields<MultiSiteInteriorPveAgent>& fields);

private:
    using Task = Ref<InteriorCharacterAgentTask>;

    void OnSiteUpdate(const Ref<Site>& oldSite, const Ref<Site>& newSite);
    void OnActivityUpdate();
    void OnMarchUpdate(const Ref<March>& oldMarch, const Ref<March>& newMarch);
    void Appear(const Task& firstTask);
    /// This and the next function begin what the character does now at the site, or for the march. The caller must pass
    /// the result to the agent.
    Task BeginSiteTask();
    Task BeginMarchTask();
    Task BeginTask(bool combatAtSite, DateTime departure, DateTime arrival);
    bool IsFightOngoing() const;
    bool IsCollaborative() const;
    void Fade(float from, float to, float seconds, Callback<> onComplete = {});

    Handle<InteriorCharacterAgent> agent;
    ViewLayerPair pveViewPair;
    float fadeInDuration = 1;
    float fadeOutDuration = 1;

    Surroundings surroundings;
    std::optional<RealmKey> siteKey;
    /// Only one of `site` and `march` is set.
    Ref<Site> site;
    Ref<March> march;
    Ref<WorldPve> worldPve;
    bool isShownFighting = false;
    /// The random direction in which the character looks until its next fight.
    std::optional<Quaternion> idleOrientation;
    ObservationSet observations;
    Tween activeTween;
};

} // namespace Pellory
