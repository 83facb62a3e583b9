#pragma once

#include "engine/tween/tween.h"
#include "game/realm/records/realm_key.h"
#include "game/realm/records/realm_range.h"
#include "game/realm/scene/abstract_realm_scene_object_manager.h"
#include "observation/observable_dictionary.h"
#include "observation/observable_object.h"
#include "observation/observation_set.h"
#include "runtime/event.h"
#include "ui/scenes/scene_contracts.h"
#include "ui/views/view_hash.h"
#include "ui/views/view_layer_pair.h"

namespace Engine {
class Camera;
class CanvasGroup;
} // namespace Engine

namespace Nuvo {
class BaseCameraFocusTargetComponent;
struct ViewManagerLayerConfigGroup;
} // namespace Nuvo

namespace Pellory {

class MarchActor;
class MinimapGrid;
class RealmCameraController;
class RealmPositionActor;
class RealmUICanvasController;
class SegmentActorM3;
struct MultiSite;
struct RealmObject;
struct Site;

/// Runs the city's scene. Its object managers show what there is; this tells them when to, and holds what they share.
/// The scene stays loaded while another is shown.
class RealmSceneController final : public Component, public IAddressableSceneController {
public:
    /// By the category of a building's interior.
    using MinimapLayers = Dictionary<int, Handle<CanvasGroup>>;
    using ActorFound = Completion<void(Handle<RealmPositionActor>)>;

    RealmSceneController();
    ~RealmSceneController() override;

    /// Null while another scene is the active one.
    static Handle<RealmSceneController> Current();

    RealmCameraController& GetCameraController() const;
    const Handle<RealmUICanvasController>& GetRealmUICanvasController() const { return realmUICanvasController; }

    /// What the object managers fill, with a margin round what the camera sees.
    RealmRange RenderRange() const;
    /// What the player sees of the city, for the server to send. Not valid on the minimap.
    RealmRange GetPollRange() const;

    RealmDisplayMode DisplayMode() const { return displayMode; }
    /// Returns false, and changes nothing, in that mode already, or while the camera is animating unless
    /// `overrideAnimation`. The way back from the minimap leads to the target position, or else to where it began.
    bool SetRealmDisplayMode(RealmDisplayMode newMode, bool animated, bool overrideAnimation = false,
                             std::optional<Vector3> targetPosition = {});
    /// Returns the mode from then on.
    RealmDisplayMode ToggleMinimapDisplayMode(bool animated, std::optional<Vector3> targetPosition = {});
    Event<RealmDisplayMode> OnRealmDisplayModeChanged;
    /// For what moves the camera: runs it at once, or when an animated change of the mode has ended, which would move
    /// it elsewhere. From the minimap this leads back first. Only the last one waits.
    void WhenSettled(Callback<> move);

    /// These three ask the managers, and do nothing for what none of them shows.
    void SetCameraTarget(const Ref<RealmObject>& realmObject);
    void SetCameraTarget(const Ref<MultiSite>& multiSite);
    void OpenRealmObjectMenu(const Ref<RealmObject>& realmObject);

    /// The plot that a site stands on; null for anything else, and where none is placed.
    Handle<RealmPositionActor> GetRealmPositionActor(const Ref<RealmObject>& realmObject) const;
    /// Calls back at once, or when the plot is placed.
    void GetRealmPositionActor(const Ref<MultiSite>& multiSite, ActorFound callback);
    /// Null for one that is not shown, or still being loaded.
    Handle<MarchActor> GetMarchActor(RealmKey key) const { return instantiatedMarches.Get(key); }

    /// The site that the player is being led to, once it has been found and as long as it is there.
    const Ref<Site>& NavigationTargetSite() const { return navigationTargetSite; }

    // What the managers place, for all to find.

    void LoadSegmentRealmPositions(const SegmentActorM3& segmentActor);
    void UnloadSegmentRealmPositions(const SegmentActorM3& segmentActor);
    void RegisterMinimapLayerObservers(const MinimapGrid& minimapGrid);
    void RemoveMinimapLayerObservers(const MinimapGrid& minimapGrid);
    ObservableDictionary<RealmCoordinate, Handle<RealmPositionActor>> instantiatedRealmPositionActors;
    /// By the bottom left tile of each picture of the minimap.
    ObservableDictionary<RealmCoordinate, MinimapLayers> instantiatedMinimapToggleLayers;
    /// The march manager's.
    Dictionary<RealmKey, Handle<MarchActor>> instantiatedMarches;

    /// Whether any manager is loading.
    ObservableObject<bool> isLoading;
    void UpdateLoading();

    /// Whether what comes into view is to be made. Nothing is for tiles that the camera only glides past.
    bool IsSpawning() const;

    /// Asks the server for what lies under the camera, or where its glide will end. With `bypassPolledSegments` not
    /// again for the same place.
    void UpdateRealm(bool bypassPolledSegments);

    bool ShouldReloadScene(const ValueList&) override { return false; }
    Ref<IOperationHandle> PrepBeforePresent(const ValueList& args) override;
    void OnWillPresent() override;
    void OnDidPresent() override;
    void OnWillDismiss() override;
    void OnDidDismiss() override;
    Ref<IOperationHandle> CleanupAfterDismiss() override { return nullptr; }

    static void Describe(Fields<RealmSceneController>& fields);
    static void Wire(RealmSceneController& controller);

protected:
    void OnCreate() override;

private:
    using Managers = std::vector<Handle<AbstractRealmSceneObjectManager>>;

    void OnUpdate() override;

    /// Begins, or ends, to hear of all that follows.
    void SetObserving(bool isObserving);
    void OnCameraCoordinateUpdate();
    void OnRealmStoreResumed();
    void OnInternetUpdate();
    void OnSubscriptionUpdate();
    void OnApplicationPaused();
    void OnApplicationResumed();
    void OnOverlayCameraUpdate(const std::vector<Handle<Camera>>& overlayCameras);
    void OnFullScreenUpdate();

    void EnableCameraAndUi(bool enabled);

    void ShowMinimapViews(bool isMinimap);
    void TransitionToDisplayMode(std::optional<Vector3> targetPosition, bool animated, bool isReturning);
    void OnTransitionCameraModeChanged(bool animated);
    void OnTransitionComplete(bool animated);

    void FindAndFocusOn(const Ref<RealmObject>& realmObject);
    void FocusOn(const Handle<BaseCameraFocusTargetComponent>& component,
                 const Handle<AbstractRealmSceneObjectManager>& finder);
    void OnNavigationTargetUpdate();
    void OnFindSiteSuccess(const Ref<Site>& site);

    Handle<RealmCameraController> cameraController;
    /// Draws the canvases that stand in the city.
    Handle<Camera> worldSpaceRealmUICamera;
    Handle<RealmUICanvasController> realmUICanvasController;
    ViewLayerPair realmCoordinatesViewLayerPair;
    ViewLayerPair minimapNavigationViewLayerPair;
    Ref<ViewManagerLayerConfigGroup> layersToHideForMinimap;

    Managers subManagers;
    Managers cameraUpdateSubManagers;
    Managers everyFrameUpdateSubManagers;

    std::optional<ViewHash> realmCoordinatesHash;
    std::optional<ViewHash> minimapNavigationViewKey;
    RealmCoordinate lastRealmCameraUpdatePollCoordinate = RealmCoordinate::Empty();
    RealmDisplayMode displayMode = RealmDisplayMode::DEFAULT;
    /// From where the minimap was opened.
    std::optional<Vector3> toggleWorldPosition;
    Tween displayModeTransitionTween;
    Callback<> moveAfterTransition;
    Ref<Site> navigationTargetSite;
    ObservationSet navigationTargetObservation;
    /// The search for it ends with this.
    Ref<Object> navigationSearch;
    /// Those who wait for a plot, by its tile.
    Dictionary<RealmCoordinate, std::vector<ActorFound>> awaitedPositionActors;
    bool isActive = false;
    uint32_t defaultCullingMask = 0;
};

} // namespace Pellory
