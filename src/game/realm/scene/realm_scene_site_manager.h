#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "observation/observation_set.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Gives the plots in view their sites, a few in each frame. The plots themselves come and go with their blocks.
class RealmSceneSiteManager final : public AbstractRealmSceneObjectManager {
public:
    static constexpr int SITE_PER_FRAME = 5;

    void OnWillPresent() override;
    void RenderRangeChanged(bool spawn, bool forceRemoveNull) override;
    void OnDisplayModeTransitionStart(RealmDisplayMode newMode, bool animated) override;
    void OnDidDismiss() override;

    static void Describe(Fields<RealmSceneSiteManager>& fields);

private:
    void QueueVisibleSites();
    Routine SpawnSites();

    ObservationSet observations;
    /// Tiles whose plots do not show what the store holds.
    HashSet<RealmCoordinate> pendingCoords;
    Ref<RunningRoutine> spawnRoutine;
};

} // namespace Pellory
