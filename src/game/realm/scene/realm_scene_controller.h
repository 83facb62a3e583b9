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

/// Controls the realm scene, which shows the city. It notifies the scene's object managers when the camera has moved,
/// and keeps the objects that they share. The scene can stay loaded while another one is shown.
class RealmSceneController final : public Component, public IAddressableSceneController {
public:
    /// Maps the values of `InteriorTypeCategory` to the layers with the marks for buildings of this category.
    using MinimapLayers = Dictionary<int, Handle<CanvasGroup>>;
    using ActorFound = Completion<void(Handle<RealmPositionActor>)>;

    RealmSceneController();
    ~RealmSceneController() override;

    /// Returns the controller of the realm scene, or null while another scene is active.
    static Handle<RealmSceneController> Current();

    RealmCameraController& GetCameraController() const;
    const Handle<RealmUICanvasController>& GetRealmUICanvasController() const { return realmUICanvasController; }

    /// The tiles that the camera sees, with a margin around them.
    RealmRange RenderRange() const;
    /// The part of the city that the player sees, for which the server must send the objects. Invalid while
    /// `DisplayMode` is MINIMAP.
    RealmRange GetPollRange() const;

    RealmDisplayMode DisplayMode() const { return displayMode; }
    /// Opens or closes the minimap. When it closes, the camera moves to `targetPosition` or, by default, back to where
    /// the minimap was opened. Returns false if `newMode` is already set, or if the camera is animating and
    /// `interruptAnimation` is false.
    bool SetRealmDisplayMode(RealmDisplayMode newMode, bool animated, bool interruptAnimation = false,
                             std::optional<Vector3> targetPosition = {});
    /// Opens the minimap, or closes it if it is open. Does nothing while the camera is animating. Returns the mode that
    /// is set afterwards.
    RealmDisplayMode ToggleMinimapDisplayMode(bool animated, std::optional<Vector3> targetPosition = {});
    Event<RealmDisplayMode> OnRealmDisplayModeChanged;
    /// Runs `move`, which moves the camera, as soon as the display mode has stopped changing. If the minimap is shown,
    /// this closes it first. If several moves are waiting, only the last one is run.
    void CloseMinimapThen(Callback<> move);

    /// This and the next function focus the camera on an object. If the map around a site isn't loaded yet, this
    /// function doesn't focus on the site, whereas the next one waits until the map is loaded.
    void SetCameraTarget(const Ref<RealmObject>& realmObject);
    void SetCameraTarget(const Ref<MultiSite>& multiSite);
    void OpenRealmObjectMenu(const Ref<RealmObject>& realmObject);

    /// Returns the plot on which the site stands. Null if the object isn't a site in the store, or if the map around it
    /// isn't loaded.
    Handle<RealmPositionActor> GetRealmPositionActor(const Ref<RealmObject>& realmObject) const;
    /// Calls `callback` with the plot, immediately or when the plot is placed. Passes null if the scene is dismissed
    /// before that.
    void GetRealmPositionActor(const Ref<MultiSite>& multiSite, ActorFound callback);
    /// Returns null if the march isn't shown, or if its actor is still loading.
    Handle<MarchActor> GetMarchActor(RealmKey key) const { return instantiatedMarches.Get(key); }

    /// The site to which the player was guided last. Null until a site has been found, and after it has disappeared.
    const Ref<Site>& NavigationTargetSite() const { return navigationTargetSite; }

    // The scene has one manager for each kind of object in the city, such as marches. With the next functions and
    // members, the managers share their objects with each other.

    /// This and the next function add or remove the plots of a block of scenery.
    void LoadSegmentRealmPositions(const SegmentActorM3& block);
    void UnloadSegmentRealmPositions(const SegmentActorM3& block);
    void RegisterMinimapLayerObservers(const MinimapGrid& minimapGrid);
    void RemoveMinimapLayerObservers(const MinimapGrid& minimapGrid);
    ObservableDictionary<RealmCoordinate, Handle<RealmPositionActor>> instantiatedRealmPositionActors;
    /// Maps the bottom left tile of each minimap picture to the layers of this picture.
    ObservableDictionary<RealmCoordinate, MinimapLayers> instantiatedMinimapToggleLayers;
    /// The actors of the marches that are shown. The march manager keeps them here.
    Dictionary<RealmKey, Handle<MarchActor>> instantiatedMarches;

    /// Whether any of the scene's object managers is still loading.
    ObservableObject<bool> isLoading;
    void UpdateLoading();

    /// Whether object managers may create objects that come into view. False while the camera glides past them fast.
    bool MaySpawnObjects() const;

    /// Invokes `IRealmScene::OnRangeNeeded` with the tiles that the camera sees, or will see when its glide has ended,
    /// so that the client subscribes to them. Does nothing while the minimap is shown or the camera is inactive. If
    /// `onlyIfCenterChanged` is true, also does nothing while the camera glides fast, or if the middle of these tiles
    /// is still `lastRequestedCenter`.
    void UpdateRealm(bool onlyIfCenterChanged);

    bool ShouldReloadScene(const ListRef&) override { return false; }
    Ref<IOperationHandle> PrepBeforePresent(const ListRef& args) override;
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

    /// Starts or stops observing the stores, the camera and the application.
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
    void TransitionToDisplayMode(std::optional<Vector3> targetPosition, bool animated, bool moveBeforeZoom);
    void OnTransitionCameraModeChanged(bool animated);
    void OnTransitionComplete(bool animated);

    void FindAndFocusOn(const Ref<RealmObject>& realmObject);
    void FocusOn(const Handle<BaseCameraFocusTargetComponent>& component,
                 const Handle<AbstractRealmSceneObjectManager>& finder);
    void OnNavigationTargetUpdate();
    void OnFindSiteSuccess(const Ref<Site>& site);

    Handle<RealmCameraController> cameraController;
    /// An optional camera that draws the canvases in the city. If it is null, the main camera draws them.
    Handle<Camera> worldSpaceRealmUICamera;
    Handle<RealmUICanvasController> realmUICanvasController;
    ViewLayerPair realmCoordinatesViewLayerPair;
    ViewLayerPair minimapNavigationViewLayerPair;
    Ref<ViewManagerLayerConfigGroup> layersToHideForMinimap;

    Managers subManagers;
    Managers cameraUpdateSubManagers;
    Managers everyFrameUpdateSubManagers;

    std::optional<ViewHash> coordinatesView;
    std::optional<ViewHash> minimapNavigationView;
    /// The place for which `UpdateRealm` doesn't request the objects again if `onlyIfCenterChanged` is true.
    RealmCoordinate lastRequestedCenter = RealmCoordinate::Empty();
    RealmDisplayMode displayMode = RealmDisplayMode::DEFAULT;
    /// The position to which the camera returns by default when the minimap closes.
    std::optional<Vector3> returnPosition;
    Tween displayModeTransitionTween;
    Callback<> pendingMove;
    Ref<Site> navigationTargetSite;
    ObservationSet navigationTargetObservation;
    /// Owns the callbacks of the search for the navigation target. Resetting this ends the search.
    Ref<Object> navigationSearch;
    /// The callbacks that wait for a plot. The keys are the plots' tiles.
    Dictionary<RealmCoordinate, std::vector<ActorFound>> awaitedPositionActors;
    bool isActive = false;
    uint32_t defaultCullingMask = 0;
};

} // namespace Pellory
