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

/// Owns every screen: loads it by address, stacks it in a layer, runs its transitions and releases it.
///
/// A view is known by the hash of its address, layer and arguments. Presenting returns that hash at
/// once, before the view has loaded, and does nothing more if such a view is up already. An empty layer
/// name means the default layer; so does an unknown one, which is logged.
class ViewManager final : public SingletonBehaviour<ViewManager> {
public:
    using TransitionListener = ViewController::TransitionListener;
    using LayerGroup = Ref<ViewManagerLayerConfigGroup>;

    ViewManager();
    ~ViewManager() override;

    // Presenting. Any listener may be null.

    ViewHash PresentView(const ViewLayerPair& layerPair, const ValueList& args = {});
    ViewHash PresentView(const std::string& viewAddress, const std::string& layerName, const ValueList& args = {});
    ViewHash PresentView(const std::string& viewAddress, const std::string& layerName,
                         TransitionListener onWillTransition, TransitionListener onDidTransition,
                         const ValueList& args);
    ViewHash PresentView(const ViewLayerPair& layerPair, Callback<> onWillPresent, Callback<> onDidDismiss,
                         const ValueList& args);
    ViewHash PresentView(const ViewLayerPair& layerPair, Callback<> onDidPresent, const ValueList& args);

    /// If the layer's top view has that address, it gets the new arguments in place, and a new hash.
    ViewHash RefreshTopOrPresentView(const std::string& viewAddress, const std::string& layerName,
                                     const ValueList& args = {});
    /// The layer's former top view vanishes at once.
    ViewHash ReplaceView(const ViewLayerPair& layerPair, const ValueList& args = {});

    /// A child view lives inside its parent, counts as of its layer, and goes with it.
    ViewHash PresentChildView(const std::string& assetName, ViewController& parent, Vector2 position,
                              const ValueList& args = {});
    ViewHash PresentChildViewAttachedToTransform(const std::string& assetName, ViewController& parent,
                                                 SceneNode& target, Vector3 position, bool useGlobalPosition,
                                                 const ValueList& args = {});

    /// Now, or when the view has loaded; with null if it then fails to.
    void PerformAction(ViewHash hash, Callback<void(Handle<ViewController>)> action);

    // Dismissing. Those that return a truth value say whether there was a view to dismiss.

    void DismissView(ViewHash hash);
    /// The layer's top view.
    bool DismissView(const std::string& layerName);
    bool DismissViewIfNotLoading(const std::string& layerName);
    /// What the back key does: passes over layers that it may not dismiss, or whose top view is loading.
    bool DismissTopViewInTopLayer();
    bool DismissTopNavigableView();

    void DismissAllViews();
    void DismissAllNavigableViews();
    void DismissAllViewsInLayer(const std::string& layerName);
    void DismissAllViewsInViewLayer(ViewHash hash);
    void DismissAllViewsInLayerGroup(const std::string& groupKey);
    void DismissAllViewsInLayerGroup(const LayerGroup& group);
    /// Within its own layer.
    void DismissAllViewsAboveView(ViewHash hash);
    /// Spares the layers whose views must be answered, and the view `spared`.
    void DismissAllViewsAboveLayer(const std::string& layerName, ViewHash spared = {});
    /// Includes other layers of the same order, and spares those that the back key may not dismiss.
    void DismissAllViewsInLayersBelowLayer(const std::string& layerName);
    void DismissAllViewsInLayersBelowViewLayer(ViewHash hash);

    // Hidden layers keep their views. A null group does nothing.

    void HideViewsInLayerGroup(const std::string& groupKey);
    void HideViewsInLayerGroup(const LayerGroup& group);
    void UnhideViewsInLayerGroup(const std::string& groupKey);
    void UnhideViewsInLayerGroup(const LayerGroup& group);

    // Layers

    const Ref<ViewManagerLayerConfig>& GetLayerConfig(const std::string& layerName) const;
    Ref<ITransitionAction> GetLayerTransitionAction(const std::string& layerName,
                                                    Ref<ITransitionAction> overrideAction = nullptr) const;
    const Dictionary<std::string, LayerGroup>& LayerGroupMap() const { return layerGroupMap; }
    /// The rectangle that each layer's views lie in.
    Dictionary<std::string, Handle<RectTransform>> LayerParentTransformMap() const;
    /// Bottom first. For these two an unknown layer is an empty one.
    std::vector<ViewHash> GetAllViewsInLayer(const std::string& layerKey) const;
    int GetViewCountInLayer(const std::string& layerKey) const;

    bool HasNavigationHistory() const { return navigationStack.size() > 1; }
    bool HasBlockingViews() const { return hasBlockingViewsObservable; }
    bool HasBlockingViewsExcept(const HashSet<std::string>& exceptionLayers) const;
    /// The screen's, as it was when first asked for.
    Rect SafeArea();

    // Views

    std::optional<std::string> GetLayerFromView(ViewHash hash) const;
    /// Null unless the view is loading.
    Ref<SizeOperationHandle> GetLoadingViewHandle(ViewHash hash) const;
    /// Whether it is the top of a layer that receives input, or a child of a view in such a layer.
    bool IsViewOnTop(ViewHash hash, bool careAboutVisibility = false) const;
    bool IsTopViewOnAnotherView(ViewHash hash) const;
    bool IsViewVisibleOnScreen(ViewHash hash) const;
    /// Whichever is drawn in front.
    ViewHash ViewOnTop(ViewHash firstView, ViewHash secondView) const;
    ViewHash GetRootView(ViewHash hash) const;
    /// Whether the first is an ancestor of the second.
    bool IsParentView(ViewHash firstView, ViewHash secondView) const;

    /// Lets go of every view, without animation.
    void PreSingletonInstanceClear() override;

    static void Describe(Fields<ViewManager>& fields);

    /// After a root view has entered or left a stack.
    SimpleObservable<> onLayerStackChanged;
    /// The layers with views, from the highest down to the first that blocks input.
    ObservableHashSet<std::string> topLayers;
    ObservableObject<bool> hasFullScreenViewObservable;
    /// Whether any top layer is not navigation-independent.
    ObservableObject<bool> hasBlockingViewsObservable;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    friend class ViewController;

    using View = Ref<ManagedView>;
    /// Gets the view, or null if that was dismissed meanwhile, and the controller that has arrived.
    using LoadCallback = std::function<void(const View&, ViewController&)>;

    ViewLayer& ResolveLayer(const std::string& layerName) const;
    LayerGroup FindGroup(std::string_view operation, const std::string& groupKey) const;
    /// The layer in whose stack the view or its root ancestor is, or null.
    Handle<ViewLayer> LayerOf(ViewHash hash) const;
    /// A view that is loading or loaded, or null.
    View Find(ViewHash hash) const;
    bool IsNavigable(const ViewLayer& layer) const;
    bool IsHidden(const ViewLayer& layer) const;

    View StartLoading(const std::string& address, const std::string& scope, const ValueList& args,
                      Handle<SceneNode> parent, LoadCallback onLoaded);
    void Adopt(const View& view, ViewController& controller);
    bool SetUpView(const View& view, const std::string& address, const ValueList& args);
    void ShowRootView(const View& view, const std::string& address, const ValueList& args);
    void PresentOnTop(const View& view);

    void StartTransition(const View& view, TransitionType type, TransitionCallback onWill = {});
    void InvokeTransitionAction(const View& view, TransitionType type, TransitionCallback onWill);
    void FinishTransition(const View& view);

    void RemoveView(const View& view, bool mayAnimate = true);
    void RemoveChildView(const View& view, bool mayAnimate);
    void RemoveRootView(const View& view, bool mayAnimate);
    void Dismiss(const View& view, bool animated, TransitionCallback onWill = {});
    void Forget(const View& view);
    void OnViewDestroyed(ViewController& controller);
    void DismissAllViewsIn(ViewLayer& layer, ViewHash spared = {});

    void UpdateLayerVisibility(const ViewLayer* inTransition = nullptr);
    void UpdateTopLayers();

    Ref<ViewManagerLayerConfig> defaultLayerConfig;
    LayerGroup navigationIndependentLayerSet;
    LayerGroup navigationHistoryExclusionLayerSet;
    Ref<ViewManagerLayerHandle> layerHandlePrefab;
    Handle<Camera> viewWorldCamera;

    /// From the highest down.
    Dictionary<std::string, Ref<ViewLayer>> layers;
    /// In the order in which they first got a view.
    HashSet<Ref<ViewLayer>> usedLayers;
    Dictionary<std::string, LayerGroup> layerGroupMap;
    HashSet<LayerGroup> hiddenLayerGroups;
    Dictionary<ViewHash, View> views;
    /// The root views of navigable layers, oldest first.
    std::vector<View> navigationStack;
    std::optional<Rect> safeArea;
};

} // namespace Nuvo
