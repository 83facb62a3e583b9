#include "engine/data/type_registry.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/realm_coordinate.h"
#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "game/realm/scene/actors/realm_position_actor.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "observation/observation_set.h"
#include "runtime/fields.h"
#include "runtime/hash_set.h"

namespace Pellory {
namespace {

/// Gives each plot in view the sites that the store has for its tile, a few plots per frame. The plots themselves
/// belong to the blocks of scenery, which `RealmSceneSegmentManager` places.
class RealmSceneSiteManager final : public AbstractRealmSceneObjectManager {
public:
    static constexpr int SITE_PER_FRAME = 5;

    void OnWillPresent() override;
    void RenderRangeChanged(bool spawn, bool removeDeleted) override;
    void OnDisplayModeTransitionStart(RealmDisplayMode newMode, bool animated) override;
    void OnDidDismiss() override;

    static void Describe(Fields<RealmSceneSiteManager>& fields);

private:
    void QueueVisibleSites();
    Routine SpawnSites();

    ObservationSet observations;
    /// The tiles in view whose plots don't show their current sites yet. `spawnRoutine` updates a few of them per
    /// frame.
    HashSet<RealmCoordinate> pendingCoords;
    Ref<RunningRoutine> spawnRoutine;
};

} // namespace

void RealmSceneSiteManager::OnWillPresent() {
    const Callback<> queueVisibleSites{this, &RealmSceneSiteManager::QueueVisibleSites};
    observations.Observe(RealmStore::Instance().sitesByCoordinateMap, queueVisibleSites);
    observations.Observe(Scene().instantiatedRealmPositionActors, queueVisibleSites);
    ObserveVisibleTiles(observations, queueVisibleSites);
}

void RealmSceneSiteManager::RenderRangeChanged(bool spawn, bool /*removeDeleted*/) {
    if (spawn)
        QueueVisibleSites();
}

void RealmSceneSiteManager::QueueVisibleSites() {
    if (displayMode != RealmDisplayMode::DEFAULT || !Scene().MaySpawnObjects())
        return;
    const RealmFrustumRange& visibleTiles = Scene().GetCameraController().FrustumRange();
    // Finds the visible plots that don't show their current sites yet.
    for (const auto& [tile, plot] : Scene().instantiatedRealmPositionActors) {
        if (tile.IsInFrustumRange(visibleTiles) && plot && plot->GetMultiSite() != RealmService::GetSiteAt(tile))
            pendingCoords.Add(tile);
    }
    if (!pendingCoords.IsEmpty() && !spawnRoutine) {
        SetIsLoading(true);
        spawnRoutine = StartRoutine(SpawnSites());
    }
}

Routine RealmSceneSiteManager::SpawnSites() {
    while (!pendingCoords.IsEmpty()) {
        co_await EndOfFrame();
        for (int count = 0; count < SITE_PER_FRAME && !pendingCoords.IsEmpty(); ++count) {
            const RealmCoordinate tile = *pendingCoords.begin();
            pendingCoords.Remove(tile);
            if (const Handle<RealmPositionActor> plot = Scene().instantiatedRealmPositionActors.Get(tile))
                plot->UpdateModel(RealmService::GetSiteAt(tile));
        }
    }
    spawnRoutine = nullptr;
    SetIsLoading(false);
}

void RealmSceneSiteManager::OnDisplayModeTransitionStart(RealmDisplayMode newMode, bool animated) {
    // An animated change to the minimap begins with turning the camera. Clears the plots before that.
    const bool isCameraTurningToMinimap = newMode == RealmDisplayMode::MINIMAP && animated;
    // In other cases, `displayMode` changes later, when the camera changes its projection.
    if (!isCameraTurningToMinimap)
        return;
    displayMode = newMode;
    pendingCoords.Clear();
    for (const auto& [tile, plot] : Scene().instantiatedRealmPositionActors) {
        if (plot)
            plot->UpdateModel(nullptr);
    }
}

void RealmSceneSiteManager::OnDidDismiss() {
    observations.Clear();
    pendingCoords.Clear();
    StopRoutine(std::exchange(spawnRoutine, nullptr));
    SetIsLoading(false);
}

void RealmSceneSiteManager::Describe(Fields<RealmSceneSiteManager>& fields) {
    fields.Inherit<AbstractRealmSceneObjectManager>();
}

const Registration realmSceneSiteManager([](TypeRegistry& types) { types.Add<RealmSceneSiteManager>(); });

} // namespace Pellory
