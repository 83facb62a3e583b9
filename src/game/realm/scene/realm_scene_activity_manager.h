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

/// Shows the fights and jobs in view, one more in each frame. The player's own stay when they leave the view.
class RealmSceneActivityManager final : public AbstractRealmSceneObjectManager, public IRealmCameraFocusable {
public:
    /// Null while no city is loaded.
    static Handle<RealmSceneActivityManager> Instance() { return instance; }

    /// Null for one that is not shown.
    Handle<ActivityActor> GetActivityController(RealmKey key) const { return activityActors.Get(key); }

    void Setup(RealmSceneController& scene, RealmDisplayMode initialDisplayMode) override;
    void OnWillPresent() override;
    void RenderRangeChanged(bool spawn, bool forceRemoveNull) override;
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
    void Queue(const Activity& activity);
    void StartSpawning();
    Routine SpawnActivities();
    /// Null for a kind of activity that has no actor.
    Handle<ActivityActor> ActivateActivityController(const Ref<Activity>& activity);
    void DeactivateActivityActor(RealmKey key);
    void Cleanup();

    static inline Handle<RealmSceneActivityManager> instance;

    /// With an `ActivityActor` at its root.
    Ref<SceneNode> activityTemplate;

    ObservationSet observations;
    Dictionary<RealmKey, Handle<ActivityActor>> activityActors;
    HashSet<RealmKey> pendingActivities;
    Ref<RunningRoutine> spawnRoutine;
};

} // namespace Pellory
