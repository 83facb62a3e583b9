#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "observation/observable_hash_set.h"
#include "observation/observable_object.h"
#include "observation/simple_observable.h"
#include "ui/views/view_controller.h"
#include "ui/views/view_layer_pair.h"

namespace Nuvo {

class SizeOperationHandle;
class ViewManagerLayerHandle;
struct ManagedView;
struct ViewLayer;
struct ViewManagerLayerConfig;
struct ViewManagerLayerConfigGroup;

/// Manages all views. It loads a view by its address, puts it on top of a layer's stack, runs its transitions and
/// releases it.
///
/// A view is identified by a hash of its address, layer and arguments. `PresentView` returns this hash immediately,
/// before the view has loaded. If the same view is already open, it does nothing else.
///
/// An empty or unknown layer name stands for the default layer. An unknown name is also logged as an error.
class ViewManager final : public SingletonBehaviour<ViewManager> {
public:
    using TransitionListener = ViewController::TransitionListener;
    using LayerGroup = Ref<ViewManagerLayerConfigGroup>;

    ViewManager();
    ~ViewManager() override;

    // Presenting views. All listeners may be null.

    ViewHash PresentView(const ViewLayerPair& layerPair, const ListRef& args = {});
    ViewHash PresentView(const std::string& viewAddress, const std::string& layerName, const ListRef& args = {});
    ViewHash PresentView(const std::string& viewAddress, const std::string& layerName,
                         TransitionListener onWillTransition, TransitionListener onDidTransition, const ListRef& args);
    ViewHash PresentView(const ViewLayerPair& layerPair, Callback<> onWillPresent, Callback<> onDidDismiss,
                         const ListRef& args);
    ViewHash PresentView(const ViewLayerPair& layerPair, Callback<> onDidPresent, const ListRef& args);

    /// Passes new arguments to the layer's top view if it has loaded and has this address. Otherwise, calls
    /// `PresentView`. Returns the view's hash, which changes with the arguments.
    ViewHash RefreshTopOrPresentView(const std::string& viewAddress, const std::string& layerName,
                                     const ListRef& args = {});
    /// Presents a view, and dismisses any other view that was on top of the layer.
    ViewHash ReplaceView(const ViewLayerPair& layerPair, const ListRef& args = {});

    /// Presents a view inside another view. The child view belongs to the layer of its parent, and is dismissed
    /// together with it.
    ViewHash PresentChildView(const std::string& assetName, ViewController& parent, Vector2 position,
                              const ListRef& args = {});
    ViewHash PresentChildViewAttachedToTransform(const std::string& assetName, ViewController& parent,
                                                 SceneNode& target, Vector3 position, bool useGlobalPosition,
                                                 const ListRef& args = {});

    /// Runs the action with the view's controller, either immediately or as soon as the view has loaded. The action
    /// receives null if loading fails. It doesn't run if there is no such view.
    void PerformAction(ViewHash hash, Callback<void(Handle<ViewController>)> action);

    // Dismissing views. The functions with a result return false if there was no view to dismiss.

    void DismissView(ViewHash hash);
    /// Dismisses the top view of the layer.
    bool DismissView(const std::string& layerName);
    bool DismissViewIfNotLoading(const std::string& layerName);
    /// Does what the back key does: dismisses the top view of the highest layer where this is possible. Layers without
    /// `dismissableOnEscape`, and layers whose top view is loading, are skipped.
    bool DismissTopViewInTopLayer();
    bool DismissTopNavigableView();

    void DismissAllViews();
    void DismissAllNavigableViews();
    void DismissAllViewsInLayer(const std::string& layerName);
    void DismissAllViewsInViewLayer(ViewHash hash);
    void DismissAllViewsInLayerGroup(const std::string& groupKey);
    void DismissAllViewsInLayerGroup(const LayerGroup& group);
    /// Dismisses the views above this one in the same layer.
    void DismissAllViewsAboveView(ViewHash hash);
    /// Dismisses the views in all higher layers, except `keptView` and the layers with `mustBeAnswered`.
    void DismissAllViewsAboveLayer(const std::string& layerName, ViewHash keptView = {});
    /// Dismisses the views in lower layers, and in other layers with the same sorting order. Layers without
    /// `dismissableOnEscape` are skipped.
    void DismissAllViewsInLayersBelowLayer(const std::string& layerName);
    void DismissAllViewsInLayersBelowViewLayer(ViewHash hash);

    // Hiding all layers of a group, and showing them again. The views in a hidden layer stay open. These functions do
    // nothing if the group is null or unknown.

    void HideViewsInLayerGroup(const std::string& groupKey);
    void HideViewsInLayerGroup(const LayerGroup& group);
    void UnhideViewsInLayerGroup(const std::string& groupKey);
    void UnhideViewsInLayerGroup(const LayerGroup& group);

    // Information about layers.

    const Ref<ViewManagerLayerConfig>& GetLayerConfig(const std::string& layerName) const;
    Ref<ITransitionAction> GetLayerTransitionAction(const std::string& layerName,
                                                    Ref<ITransitionAction> overrideAction = nullptr) const;
    const Dictionary<std::string, LayerGroup>& LayerGroupMap() const { return layerGroupMap; }
    /// Maps the name of each layer to the rectangle that contains its views.
    Dictionary<std::string, Handle<RectTransform>> LayerParentTransformMap() const;
    /// The views in the layer's stack, from bottom to top. This and the next function treat an unknown layer as an
    /// empty one.
    std::vector<ViewHash> GetAllViewsInLayer(const std::string& layerKey) const;
    int GetViewCountInLayer(const std::string& layerKey) const;

    bool HasNavigationHistory() const { return navigationStack.size() > 1; }
    bool HasBlockingViews() const { return hasBlockingViewsObservable; }
    bool HasBlockingViewsExcept(const HashSet<std::string>& exceptionLayers) const;
    /// The safe area of the screen at the time of the first call. Later changes of the window's size have no effect.
    Rect SafeArea();

    // Information about views.

    std::optional<std::string> GetLayerFromView(ViewHash hash) const;
    /// Returns the operation that loads the view, or null if the view isn't loading.
    Ref<SizeOperationHandle> GetLoadingViewHandle(ViewHash hash) const;
    /// Whether the view is the top view of one of the `topLayers`, or a child view in one of them. If
    /// `careAboutVisibility` is true, also returns false for a hidden view. A view that is still loading doesn't count
    /// as hidden.
    bool IsViewOnTop(ViewHash hash, bool careAboutVisibility = false) const;
    bool IsTopViewOnAnotherView(ViewHash hash) const;
    bool IsViewVisibleOnScreen(ViewHash hash) const;
    /// Returns the view that is drawn in front of the other.
    ViewHash ViewOnTop(ViewHash firstView, ViewHash secondView) const;
    ViewHash GetRootView(ViewHash hash) const;
    /// Whether `ancestor` is the parent of `view`, or the parent's parent, and so on.
    bool IsParentView(ViewHash ancestor, ViewHash view) const;

    /// Dismisses all views without animation, and destroys the layers.
    void PreSingletonInstanceClear() override;

    static void Describe(Fields<ViewManager>& fields);

    /// Notified after a root view has been added to a layer's stack or removed from it.
    SimpleObservable<> onLayerStackChanged;
    /// The names of the layers that have views, from the highest layer down to the first that blocks input. Layers
    /// further down receive no input.
    ObservableHashSet<std::string> topLayers;
    ObservableObject<bool> hasFullScreenViewObservable;
    /// Whether a view such as a dialog is in one of the `topLayers`. Views such as toasts and the HUD don't count:
    /// their layers are in the group `navigationIndependentLayerSet`.
    ObservableObject<bool> hasBlockingViewsObservable;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    friend class ViewController;

    using View = Ref<ManagedView>;
    /// Runs when a view has loaded. The first argument is null if the view was dismissed while it was loading.
    using LoadCallback = std::function<void(const View&, ViewController&)>;

    ViewLayer& ResolveLayer(const std::string& layerName) const;
    LayerGroup FindGroup(std::string_view operation, const std::string& groupKey) const;
    /// Returns the layer whose stack contains the view or, for a child view, its root ancestor. Returns null for an
    /// unknown view.
    Handle<ViewLayer> LayerOf(ViewHash hash) const;
    /// Returns the view if it is loading or has loaded, and null if it is unknown or dismissed.
    View Find(ViewHash hash) const;
    bool IsNavigable(const ViewLayer& layer) const;
    bool IsInHiddenGroup(const ViewLayer& layer) const;

    View StartLoading(const std::string& address, const std::string& scope, const ListRef& args,
                      Handle<SceneNode> parent, LoadCallback onLoaded);
    void AttachController(const View& view, ViewController& controller);
    bool SetUpView(const View& view, const std::string& address, const ListRef& args);
    void ShowRootView(const View& view, const std::string& address, const ListRef& args);
    void PresentOnTop(const View& view);

    void StartTransition(const View& view, TransitionType type, TransitionCallback onStart = {});
    void InvokeTransitionAction(const View& view, TransitionType type, TransitionCallback onStart);
    void FinishTransition(const View& view);

    void RemoveView(const View& view, bool mayAnimate = true);
    void RemoveChildView(const View& view, bool mayAnimate);
    void RemoveRootView(const View& view, bool mayAnimate);
    void Dismiss(const View& view, bool animated, TransitionCallback onAnimationStart = {});
    void Unregister(const View& view);
    void OnViewDestroyed(ViewController& controller);
    void DismissAllViewsIn(ViewLayer& layer, ViewHash keptView = {});

    void UpdateLayerVisibility(const ViewLayer* layerInTransition = nullptr);
    void UpdateTopLayers();

    Ref<ViewManagerLayerConfig> defaultLayerConfig;
    LayerGroup navigationIndependentLayerSet;
    LayerGroup navigationHistoryExclusionLayerSet;
    Ref<ViewManagerLayerHandle> layerContainerPrefab;
    Handle<Camera> viewWorldCamera;

    /// The keys are the names of the layers. The highest layer comes first.
    Dictionary<std::string, Ref<ViewLayer>> layers;
    /// The layers that have had a view since the start, in the order of their first views.
    HashSet<Ref<ViewLayer>> layersByFirstUse;
    Dictionary<std::string, LayerGroup> layerGroupMap;
    HashSet<LayerGroup> hiddenLayerGroups;
    Dictionary<ViewHash, View> views;
    /// The open root views of all layers that aren't in `navigationHistoryExclusionLayerSet`. The latest view is the
    /// last.
    std::vector<View> navigationStack;
    std::optional<Rect> safeArea;
};

} // namespace Nuvo
