/*
 * Keeps the pointers of the realm scene from its presentation to its dismissal, except while the
 * minimap is shown. Changes in the store create and remove pointers through the three
 * `OnUser...Update` methods. `FrameUpdate` moves the pointers to marches in every frame, and
 * places the others again only when the controls on the screen have changed. All of these methods
 * return early while `displayMode` is `MINIMAP`, so the mode must be set before they are called.
 */
#include "engine/canvas/canvas.h"
#include "engine/data/type_registry.h"
#include "engine/layout/rect_offset.h"
#include "foundation/pools/base_object_pool.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "game/heroes/records/hero_tier.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/realm_key.h"
#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "game/realm/scene/actors/march_actor.h"
#include "game/realm/scene/pointers/location_pointer_manager.h"
#include "game/realm/scene/pointers/realm_pointer.h"
#include "game/realm/scene/pointers/realm_ui_canvas_controller.h"
#include "game/realm/scene/pointers/scene_discovery_manager_utils.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/overlay_icon_config.h"
#include "observation/observation_set.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Points to the player's home, marches, fights and jobs in the city. While the minimap is shown, there are no
/// pointers, because the minimap has its own markers.
class RealmSceneDiscoveryManager final : public AbstractRealmSceneObjectManager, public ILocationPointerManager {
public:
    // This returns a reference to the field, so a pointer that asks again gets the current area.
    const UIPolygon& UIPoly() const override { return uiPoly; }
    const AnimationCurve& PerspectiveCurve() const override { return perspectiveCurve; }

    void OnWillPresent() override;
    void FrameUpdate() override;
    /// The pointers disappear when the camera begins to move to the minimap. They appear again when it has come back.
    void OnDisplayModeTransitionStart(RealmDisplayMode newMode, bool animated) override;
    // Nothing is left to do in the middle of a transition, because its start clears the pointers
    // and its finish makes them again.
    void OnDisplayModeTransitionTrigger(RealmDisplayMode, bool) override {}
    void OnDisplayModeTransitionFinish(RealmDisplayMode newMode, bool animated) override;
    void OnDidDismiss() override;

    static void Describe(Fields<RealmSceneDiscoveryManager>& fields);

private:
    using Pointers = Dictionary<RealmKey, Handle<RealmPointer>>;

    void OnUserSitesUpdate();
    void OnUserMarchesUpdate();
    void OnUserActivitiesUpdate();
    void UpdateAll();
    void ClearAllPointers();

    Handle<RealmPointer> SpawnPointer() const;
    void UpdateMarchPointer(RealmPointer& pointer, const Ref<March>& march);
    void UpdateActivityPointer(RealmPointer& pointer, const Ref<Activity>& activity);
    void UpdateAreaWithoutControls();

    std::string homeIcon;
    Ref<OverlayIconConfig> overlayIconConfig;
    AnimationCurve perspectiveCurve;
    /// How far the pointers stay away from the edges of the screen.
    RectOffset padding;

    UIPolygon uiPoly;
    // Null while there is no pointer to the home, for example while the minimap is shown.
    Handle<RealmPointer> homePointer;
    // A key is in this or the next dictionary exactly as long as its pointer is spawned. The
    // update methods rely on this to avoid a second pointer for the same record.
    Pointers marchPointers;
    Pointers activityPointers;
    ObservationSet observations;
};

std::optional<std::string> AddressOf(const std::optional<OverlayIconConfig::Icon>& icon) {
    return icon ? std::optional(icon->address) : std::nullopt;
}

// Accepts null, because an activity may have no march of the player.
std::optional<std::string> AvatarOf(const Ref<March>& march) {
    const Ref<HeroTier> tier = march ? march->PrimaryHeroTier() : nullptr;
    return tier ? std::optional(tier->avatarAsset) : std::nullopt;
}

/// Despawns the pointers whose key `isWanted` rejects.
template <class Pointers, class Predicate>
void KeepOnly(Pointers& pointers, Predicate isWanted) {
    // The pointer is despawned before its entry goes, because the entry holds the handle to it.
    pointers.RemoveWhere([&](RealmKey key, const Handle<RealmPointer>& pointer) {
        if (isWanted(key))
            return false;
        pointer->Despawn();
        return true;
    });
}

} // namespace

void RealmSceneDiscoveryManager::OnWillPresent() {
    using Self = RealmSceneDiscoveryManager;
    RealmStore& store = RealmStore::Instance();
    // The area must be known before `UpdateAll` creates pointers, since they are placed within it.
    UpdateAreaWithoutControls();
    observations.Observe(store.userSites, {this, &Self::OnUserSitesUpdate});
    observations.Observe(store.userMarches, {this, &Self::OnUserMarchesUpdate});
    observations.Observe(store.userActivities, {this, &Self::OnUserActivitiesUpdate});
    // A `UIHitbox` marks a control that the pointers avoid. `uiListObservable` notifies when one appears or disappears.
    observations.Observe(PersistentReferenceSingleton::Instance().uiListObservable, {this, &Self::FrameUpdate});
    // Makes the pointers for records that are already in the store. The observations above take
    // care of later changes.
    UpdateAll();
}

void RealmSceneDiscoveryManager::OnDidDismiss() {
    // The observations end first, so that a late change in the store can't spawn pointers after
    // the cleanup.
    observations.Clear();
    ClearAllPointers();
}

void RealmSceneDiscoveryManager::OnDisplayModeTransitionStart(RealmDisplayMode newMode, bool /*animated*/) {
    // Transitions to other modes are handled when they finish.
    if (newMode != RealmDisplayMode::MINIMAP)
        return;
    // With the mode set before the pointers are cleared, changes in the store during the
    // transition don't bring any back.
    displayMode = newMode;
    ClearAllPointers();
}

void RealmSceneDiscoveryManager::OnDisplayModeTransitionFinish(RealmDisplayMode newMode, bool /*animated*/) {
    if (newMode == RealmDisplayMode::MINIMAP)
        return;
    // This must come before `UpdateAll`, whose methods would do nothing if the mode were still
    // `MINIMAP`.
    displayMode = newMode;
    // A change between two modes other than the minimap clears nothing at its start, so there may
    // still be pointers here. Clearing them makes `UpdateAll` create each one again from its
    // current record.
    ClearAllPointers();
    UpdateAll();
}

void RealmSceneDiscoveryManager::UpdateAll() {
    // The home comes last. After `ClearAllPointers` it has no pointer yet while the activities are
    // updated, so the step there that brings it to the front is skipped.
    OnUserMarchesUpdate();
    OnUserActivitiesUpdate();
    OnUserSitesUpdate();
}

void RealmSceneDiscoveryManager::ClearAllPointers() {
    // The field is emptied before the pointer is despawned, so it never refers to a pooled
    // pointer, and the next update of the sites spawns a new one.
    if (const Handle<RealmPointer> pointer = std::exchange(homePointer, nullptr))
        pointer->Despawn();
    // Rejects each key, so `KeepOnly` empties the dictionary.
    const auto none = [](RealmKey) { return false; };
    KeepOnly(marchPointers, none);
    KeepOnly(activityPointers, none);
}

void RealmSceneDiscoveryManager::OnUserSitesUpdate() {
    const Ref<Site> home = RealmStore::Instance().UserCitySite();
    if (displayMode == RealmDisplayMode::MINIMAP || !home)
        return;
    // An existing pointer is used again, so an update of the sites moves it to the home's current
    // tile.
    if (!homePointer)
        homePointer = SpawnPointer();
    if (homePointer) {
        // The pointer disappears 2 seconds after the home has come into view. The home is also the
        // target, so a tap uses its coordinates.
        homePointer->UpdatePointer(static_cast<float>(home->x), static_cast<float>(home->y), *this, home,
                                   {.pointerSpriteReference = {homeIcon},
                                    .displayDistanceUI = true,
                                    .autoHideDelay = LocationPointer::DEFAULT_HIDE_DELAY});
    }
}

void RealmSceneDiscoveryManager::OnUserMarchesUpdate() {
    if (displayMode == RealmDisplayMode::MINIMAP)
        return;
    const auto& marches = RealmStore::Instance().userMarches;
    // A pointer goes when its march has left the store, and also when the march is still there but
    // is now to be ignored. The loop below makes the same check, so such a march doesn't get its
    // pointer back.
    KeepOnly(marchPointers, [&](RealmKey key) {
        const Ref<March> march = marches.Get(key);
        return march && !SceneDiscoveryManagerUtils::ShouldIgnoreMarchPointer(*march);
    });
    for (const auto& [key, march] : marches) {
        // A march that already has a pointer needs nothing here, because `FrameUpdate` refreshes
        // it.
        if (marchPointers.Contains(key) || SceneDiscoveryManagerUtils::ShouldIgnoreMarchPointer(*march))
            continue;
        if (const Handle<RealmPointer> pointer = SpawnPointer()) {
            marchPointers.Set(key, pointer);
            UpdateMarchPointer(*pointer, march);
        }
    }
}

void RealmSceneDiscoveryManager::OnUserActivitiesUpdate() {
    if (displayMode == RealmDisplayMode::MINIMAP)
        return;
    const auto& activities = RealmStore::Instance().userActivities;
    // The type isn't checked here, because the loop below adds only fights and gathering to the
    // dictionary.
    KeepOnly(activityPointers, [&](RealmKey key) {
        const Ref<Activity> activity = activities.Get(key);
        return activity && activity->IsOngoing();
    });
    for (const auto& [key, activity] : activities) {
        const ActivityType type = activity->GetActivityType();
        const bool needsPointer = type == ActivityType::COMBAT || type == ActivityType::RESOURCE_GATHERING;
        // An activity that already has a pointer is skipped, so the pointer keeps the picture and
        // position from its creation until it is despawned.
        if (!needsPointer || !activity->IsOngoing() || activityPointers.Contains(key))
            continue;
        if (const Handle<RealmPointer> pointer = SpawnPointer()) {
            activityPointers.Set(key, pointer);
            UpdateActivityPointer(*pointer, activity);
        }
    }
    // Keeps the pointer to the player's home in front of the pointers to activities.
    if (homePointer)
        homePointer->Node().SetAsLastSibling();
}

// Besides running as the frame update, this is called when a `UIHitbox` appears or disappears.
void RealmSceneDiscoveryManager::FrameUpdate() {
    if (displayMode == RealmDisplayMode::MINIMAP)
        return;
    // If controls on the screen have appeared or moved, this first updates the area in which the pointers can be.
    if (SceneDiscoveryManagerUtils::DetectControlChanges()) {
        // The targets of these pointers don't move from frame to frame, so a new area is the only
        // reason to place them again here. The pointers to marches get a full update below in any
        // case.
        UpdateAreaWithoutControls();
        if (homePointer)
            homePointer->OnCameraViewUpdate();
        for (const auto& [key, pointer] : activityPointers)
            pointer->OnCameraViewUpdate();
    }
    // A march that is missing from the store is skipped, and its pointer waits for
    // `OnUserMarchesUpdate` to remove it.
    for (const auto& [key, pointer] : marchPointers) {
        if (const Ref<March> march = RealmStore::Instance().marches.Get(key))
            UpdateMarchPointer(*pointer, march);
    }
}

Handle<RealmPointer> RealmSceneDiscoveryManager::SpawnPointer() const {
    // The result may be null. The callers then store no pointer, so their next update tries again.
    return Scene().GetRealmUICanvasController()->realmPointerObjectPool->Spawn<RealmPointer>();
}

void RealmSceneDiscoveryManager::UpdateMarchPointer(RealmPointer& pointer, const Ref<March>& march) {
    // A march that has left with a rally is where the leader's march is.
    const Ref<March> displayedMarch = MarchExtension::GetMarchToDisplay(march);
    // Uses the position of the march's actor if there is one, because the actor moves more smoothly than the positions
    // that are calculated from the record.
    const Handle<MarchActor> actor = Scene().GetMarchActor(displayedMarch->Key());
    // Both values are converted in the same way below, so the actor's local position must be in
    // the same space as the calculated one.
    const Vector3 position =
        actor ? actor->Node().LocalPosition() : MarchExtension::GetCurrentPosition(*displayedMarch);
    // `RealmPointer` expects tiles and converts them back to world space itself. The fractions are
    // kept, because whole tiles would make the pointer jump.
    const Vector2 tile = RealmUtility::RealmPositionToRealmCoordinateFloatVector(position);
    // The position belongs to the displayed march, but the target and the icons belong to the
    // player's own. For example, a pointer to a march in a rally is placed at the leader's march
    // and shows the player's hero.
    pointer.UpdatePointer(tile.x, tile.y, *this, march,
                          {.pointerIconAddress = AvatarOf(march),
                           .overlayIconAddress = AddressOf(overlayIconConfig->GetMarchOverlayIconReference(*march))});
}

void RealmSceneDiscoveryManager::UpdateActivityPointer(RealmPointer& pointer, const Ref<Activity>& activity) {
    const std::optional<RealmKey> marchKey = activity->InitiatorMarchKey();
    // The lookup covers only the player's marches. If another march began the activity, or none
    // did, `march` is null and the pointer gets no avatar.
    const Ref<March> march = marchKey ? RealmStore::Instance().userMarches.Get(*marchKey) : nullptr;
    pointer.UpdatePointer(
        static_cast<float>(activity->x), static_cast<float>(activity->y), *this, activity,
        {.pointerIconAddress = AvatarOf(march),
         .overlayIconAddress = AddressOf(overlayIconConfig->GetActivityOverlayIconReference(*activity)),
         .displayDistanceUI = true,
         .autoHideDelay = LocationPointer::DEFAULT_HIDE_DELAY});
}

void RealmSceneDiscoveryManager::UpdateAreaWithoutControls() {
    // The canvas controller is dereferenced without a check, so it must exist before
    // `OnWillPresent` runs.
    const RealmUICanvasController& canvases = *Scene().GetRealmUICanvasController();
    SceneDiscoveryManagerUtils::UpdateUiPolygonForDiscovery(uiPoly, padding, *canvases.canvas,
                                                            *canvases.realmPointerObjectPool);
}

void RealmSceneDiscoveryManager::Describe(Fields<RealmSceneDiscoveryManager>& fields) {
    using Self = RealmSceneDiscoveryManager;
    // The area, the pointers and the observations are left out, because they are built while the
    // scene is shown.
    fields.Inherit<AbstractRealmSceneObjectManager>()
        .Add("homeIcon", &Self::homeIcon)
        .Add("overlayIcons", &Self::overlayIconConfig)
        .Add("perspectiveCurve", &Self::perspectiveCurve)
        .Add("padding", &Self::padding);
}

// The class is in an unnamed namespace, so other files can't name it and depend on this
// registration to create it.
const Registration realmSceneDiscoveryManager([](TypeRegistry& types) { types.Add<RealmSceneDiscoveryManager>(); });

} // namespace Pellory
