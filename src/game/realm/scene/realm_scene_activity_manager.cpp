/*
 * Keeps at most one `ActivityActor` for an activity, under the activity's `RealmKey`. Store
 * updates and camera movements put keys into `pendingActivities`, and the routine
 * `SpawnActivities` takes out one per frame and creates its actor. The queue holds keys and not
 * records, so the routine reads the current state from the store. The minimap and the dismissal of
 * the scene stop the routine and destroy the actors. `Setup` must run first, and `OnWillPresent`
 * starts the observations.
 */
#include "game/realm/scene/realm_scene_activity_manager.h"

#include "engine/data/instantiate.h"
#include "engine/data/type_registry.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/scene/actors/activity_actor.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "runtime/fields.h"
#include "ui/camera/camera_focus_target_component.h"

namespace Pellory {
namespace {

// Null means that the activity is no longer in the store.
Ref<Activity> StoredActivity(RealmKey key) {
    return RealmStore::Instance().activities.Get(key);
}

// Both the queue and `GetOrSpawnActor` test this, because a focus request creates the actor
// without going through the queue.
bool NeedsActor(const Activity& activity) {
    return activity.GetActivityType() == ActivityType::COMBAT || activity.IsGatheringActivity();
}

} // namespace

void RealmSceneActivityManager::Setup(RealmSceneController& scene, RealmDisplayMode initialDisplayMode) {
    AbstractRealmSceneObjectManager::Setup(scene, initialDisplayMode);
    instance = this;
}

void RealmSceneActivityManager::OnWillPresent() {
    observations.ObserveDiff(RealmStore::Instance().activities, {this, &RealmSceneActivityManager::OnActivitiesUpdate});
    ObserveVisibleTiles(observations, {this, &RealmSceneActivityManager::OnVisibleTilesChanged});
}

void RealmSceneActivityManager::OnVisibleTilesChanged() {
    RenderRangeChanged(Scene().MaySpawnObjects(), /*removeDeleted=*/false);
}

// Removes actors before it looks for new activities. While the camera glides fast, `spawn` is
// false and only the removal takes place.
void RealmSceneActivityManager::RenderRangeChanged(bool spawn, bool removeDeleted) {
    if (displayMode != RealmDisplayMode::DEFAULT)
        return;
    const RealmFrustumRange& visibleTiles = Scene().GetCameraController().FrustumRange();
    for (const RealmKey key : activityActors.Keys()) {
        const Ref<Activity> activity = StoredActivity(key);
        // `removeDeleted` is only set after a pause of the game. Otherwise, `OnActivitiesUpdate` removes the actor when
        // the activity disappears from the store.
        const bool isGone = !activity && removeDeleted;
        const bool isOutOfView = activity && !activity->IsInFrustumRange(visibleTiles);
        // `isOutOfView` is false without an activity, so `OwnedByMe` is never called on null.
        if (isGone || (isOutOfView && !activity->OwnedByMe()))
            DeactivateActivityActor(key);
    }
    if (!spawn)
        return;
    // `RenderRange` is a rectangle with a margin, and `visibleTiles` are roughly the tiles that the camera sees.
    for (const RealmCoordinate tile : RealmService::GetCoordsInRange(Scene().RenderRange())) {
        const Ref<MultiSite> multiSite = tile.IsInFrustumRange(visibleTiles) ? RealmService::GetSiteAt(tile) : nullptr;
        if (!multiSite)
            continue;
        // A tile can have a site on several floors, and each site can have several activities.
        for (const auto& [floor, site] : multiSite->sitesByZCoordinate) {
            for (const Ref<Activity>& activity : ObjectsUnder(RealmStore::Instance().activitiesBySite, site->Key()))
                QueueForSpawning(*activity);
        }
    }
    StartSpawning();
}

// The values in `changed` are the previous records, so the current one is looked up by key.
// Activities outside the view are skipped here, and `RenderRangeChanged` queues them when the
// camera gets there.
void RealmSceneActivityManager::OnActivitiesUpdate(const Dictionary<RealmKey, Ref<Activity>>& changed) {
    // The minimap shows no activities. When it has closed, `RenderRangeChanged` finds those in view.
    if (displayMode != RealmDisplayMode::DEFAULT)
        return;
    for (const auto& [key, previous] : changed) {
        const Ref<Activity> activity = StoredActivity(key);
        if (!activity)
            DeactivateActivityActor(key);
        else if (activity->IsInFrustumRange(Scene().GetCameraController().FrustumRange()))
            QueueForSpawning(*activity);
    }
    StartSpawning();
}

void RealmSceneActivityManager::QueueForSpawning(const Activity& activity) {
    // The queue is a set, so an activity that is reported twice is still spawned once.
    if (NeedsActor(activity) && !activityActors.Contains(activity.Key()))
        pendingActivities.Add(activity.Key());
}

// One routine is enough, because it also handles keys that are added while it runs.
void RealmSceneActivityManager::StartSpawning() {
    if (!pendingActivities.IsEmpty() && !spawnRoutine)
        spawnRoutine = StartRoutine(SpawnActivities());
}

// Three queued keys take three frames: each pass waits for the end of a frame and then takes out
// one key.
Routine RealmSceneActivityManager::SpawnActivities() {
    while (!pendingActivities.IsEmpty()) {
        co_await EndOfFrame();
        // The activities may have ended during this frame.
        if (pendingActivities.IsEmpty())
            break;
        const RealmKey key = *pendingActivities.begin();
        pendingActivities.Remove(key);
        // The camera may have moved since the key was queued. If the activity is now out of range,
        // its key is dropped, and a later `RenderRangeChanged` can queue it again.
        if (const Ref<Activity> activity = StoredActivity(key); activity && activity->IsInRange(Scene().RenderRange()))
            GetOrSpawnActor(activity);
    }
    // Lets `StartSpawning` start a new routine for the next keys.
    spawnRoutine = nullptr;
}

Handle<ActivityActor> RealmSceneActivityManager::GetOrSpawnActor(const Ref<Activity>& activity) {
    if (const Handle<ActivityActor> existingActor = activityActors.Get(activity->Key()))
        return existingActor;
    if (!NeedsActor(*activity) || !activityTemplate)
        return nullptr;
    const Handle<ActivityActor> actor = Instantiate(*activityTemplate, &Node())->GetComponent<ActivityActor>();
    // The actor is entered before its setup, so a lookup during the setup finds it and no second
    // one is created.
    activityActors.Set(activity->Key(), actor);
    actor->Setup(activity);
    return actor;
}

// Also works for a key that is only queued, or for one that is unknown.
void RealmSceneActivityManager::DeactivateActivityActor(RealmKey key) {
    pendingActivities.Remove(key);
    if (const Handle<ActivityActor> actor = activityActors.Get(key))
        actor->Node().Destroy();
    activityActors.Remove(key);
}

void RealmSceneActivityManager::Cleanup() {
    // The routine is stopped before the queue is cleared, and the field is emptied so that
    // spawning can start again later.
    StopRoutine(std::exchange(spawnRoutine, nullptr));
    pendingActivities.Clear();
    for (const RealmKey key : activityActors.Keys())
        DeactivateActivityActor(key);
}

void RealmSceneActivityManager::OnDisplayModeTransitionStart(RealmDisplayMode newMode, bool /*animated*/) {
    if (newMode != RealmDisplayMode::MINIMAP)
        return;
    // On the way to the minimap, the mode changes at the start of the transition, and on the way
    // back at its end. So camera and store updates spawn nothing during either one.
    displayMode = newMode;
    Cleanup();
}

void RealmSceneActivityManager::OnDisplayModeTransitionFinish(RealmDisplayMode newMode, bool /*animated*/) {
    if (newMode == RealmDisplayMode::MINIMAP)
        return;
    displayMode = newMode;
    RenderRangeChanged(/*spawn=*/true, /*removeDeleted=*/false);
}

void RealmSceneActivityManager::OnDidDismiss() {
    // The observations end first, so no update can queue an activity after the cleanup.
    observations.Clear();
    Cleanup();
}

// Creates a missing actor at once, since the camera can't wait for its turn in the queue. If its
// key is still queued, the routine later finds the actor and creates no other. False lets the
// scene ask the next manager.
bool RealmSceneActivityManager::FindFocusTargetComponent(const Ref<RealmObject>& realmObject, FocusFound onFind) {
    const Ref<Activity> activity = realmObject.As<Activity>();
    if (!activity || !StoredActivity(activity->Key()))
        return false;
    if (const Handle<ActivityActor> actor = GetOrSpawnActor(activity))
        onFind(actor->GetComponent<BaseCameraFocusTargetComponent>());
    else // Without an actor, the camera only moves to the tile, and `onFind` doesn't run.
        RealmService::GoToRealmLocation(activity->x, activity->y);
    return true; // No other manager needs to look for the activity.
}

void RealmSceneActivityManager::Describe(Fields<RealmSceneActivityManager>& fields) {
    fields.Inherit<AbstractRealmSceneObjectManager>().Add("activityTemplate",
                                                          &RealmSceneActivityManager::activityTemplate);
}

const Registration realmSceneActivityManager([](TypeRegistry& types) { types.Add<RealmSceneActivityManager>(); });

} // namespace Pellory
