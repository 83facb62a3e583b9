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

/// A rival, or somebody who wants help, on a floor of a building. It stands for a site, or for the fight of another
/// player on a floor that this player does not have.
class MultiSiteInteriorPveAgent final : public Component {
public:
    /// It walks in during the last seconds before it appears.
    static constexpr float SPAWN_TIME_SECONDS = 4;
    static constexpr const char* FALLBACK_DRAMA_ADDRESS = "Heroes/NoisyNeighbour/Character";
    static constexpr const char* FALLBACK_COLLAB_ADDRESS = "Heroes/PushySalesman/Character";

    /// World positions.
    struct Surroundings {
        Vector3 primary;
        Vector3 secondary;
        Vector3 entrance;
        Quaternion rotation;
    };

    /// The key is the site's or that of the other player's march.
    void Setup(RealmKey key, Surroundings place, bool fromSite);
    std::optional<RealmKey> SiteKey() const { return siteKey; }
    /// Destroys the character once it has gone.
    void LeaveAndTerminate();
    /// At once, for the caller to destroy it.
    void TearDown();

    void OnTap();

    static void Describe(Fields<MultiSiteInteriorPveAgent>& fields);

private:
    using Task = Ref<InteriorCharacterAgentTask>;

    void OnSiteUpdate(const Ref<Site>& oldSite, const Ref<Site>& newSite);
    void OnActivityUpdate();
    void OnMarchUpdate(const Ref<March>& oldMarch, const Ref<March>& newMarch);
    Task GetSiteAgentTask();
    Task GetMarchAgentTask();
    Task GetAgentTask(bool combatAtSite, DateTime departure, DateTime arrival);
    bool IsCollaborative() const;
    void Fade(float from, float to, float seconds, Callback<> onComplete = {});

    Handle<InteriorCharacterAgent> agent;
    ViewLayerPair pveViewPair;
    float fadeInDuration = 1;
    float fadeOutDuration = 1;

    Surroundings surroundings;
    std::optional<RealmKey> siteKey;
    /// One of these two.
    Ref<Site> site;
    Ref<March> march;
    Ref<WorldPve> worldPve;
    /// Which way it looks until its next fight.
    std::optional<Quaternion> generatedOrientation;
    ObservationSet observations;
    Tween activeTween;
};

} // namespace Pellory
