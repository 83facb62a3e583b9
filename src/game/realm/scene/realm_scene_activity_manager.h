#pragma once

#include "game/realm/records/realm_key.h"
#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "game/realm/scene/realm_camera_focusable.h"
#include "observation/observation_set.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Pellory {

class ActivityActor;
struct Activity;

/// Shows the fights and jobs in view. To spread the work, it spawns their actors in different frames. The actors of the
/// player's own activities stay when they leave the view.
class RealmSceneActivityManager final : public AbstractRealmSceneObjectManager, public IRealmCameraFocusable {
public:
    /// Returns null while the realm scene isn't loaded.
    static Handle<RealmSceneActivityManager> Instance() { return instance; }

    /// Returns null if the activity isn't shown.
    Handle<ActivityActor> GetActivityController(RealmKey key) const { return activityActors.Get(key); }

    void Setup(RealmSceneController& scene, RealmDisplayMode initialDisplayMode) override;
    void OnWillPresent() override;
    void RenderRangeChanged(bool spawn, bool removeDeleted) override;
    void OnDisplayModeTransitionStart(RealmDisplayMode newMode, bool animated) override;
    void OnDisplayModeTransitionTrigger(RealmDisplayMode, bool) override {}
    void OnDisplayModeTransitionFinish(RealmDisplayMode newMode, bool animated) override;
    void OnDidDismiss() override;

    bool FindFocusTargetComponent(const Ref<RealmObject>& realmObject, FocusFound onFind) override;
    bool FindAndOpenCameraFocusObjectMenu(const Ref<RealmObject>&) override { return false; }
    void ReleaseFocusTargetComponent() override {}

    static void Describe(Fields<RealmSceneActivityManager>& fields);

private:
    void OnVisibleTilesChanged();
    void OnActivitiesUpdate(const Dictionary<RealmKey, Ref<Activity>>& changed);
    void QueueForSpawning(const Activity& activity);
    void StartSpawning();
    Routine SpawnActivities();
    /// Returns the activity's actor, which is created if necessary. Returns null if activities of this type have no
    /// actor.
    Handle<ActivityActor> GetOrSpawnActor(const Ref<Activity>& activity);
    void DeactivateActivityActor(RealmKey key);
    void Cleanup();

    static inline Handle<RealmSceneActivityManager> instance;

    /// The template's root node has an `ActivityActor`.
    Ref<SceneNode> activityTemplate;

    ObservationSet observations;
    Dictionary<RealmKey, Handle<ActivityActor>> activityActors;
    HashSet<RealmKey> pendingActivities;
    Ref<RunningRoutine> spawnRoutine;
};

} // namespace Pellory
