#pragma once

#include "ui/assets/size_operation_handle.h"
#include "ui/views/view_controller.h"
#include "ui/views/view_manager_layer_config.h"
#include "ui/views/view_manager_layer_handle.h"

namespace Nuvo {

struct ViewLayer;

/// The data that `ViewManager` keeps about a view from its presentation to its dismissal.
struct ManagedView : Object {
    enum class State { Loading, Loaded, Dismissed };

    static constexpr int MAX_RECURSION_DEPTH = 128;

    bool IsLoading() const { return state == State::Loading; }
    bool IsLoaded() const { return state == State::Loaded; }
    /// Returns the topmost ancestor of a child view, and the view itself if it has no parent.
    const ManagedView& Root() const;

    ViewHash hash;
    ViewHash typeHash;
    /// Keeps the lists and dictionaries in the view's arguments alive. `hash` depends on their memory addresses, so
    /// these must not be reused by other objects.
    ListRef args;
    State state = State::Loading;
    /// Whether the player tapped or pressed a key in the frame in which the view was presented. If not, the player may
    /// not expect the view.
    bool isOpenedByPlayer = false;
    /// Null unless the view is loading.
    Ref<SizeOperationHandle> loadOperation;
    Handle<ViewController> controller;

    /// The layer whose stack contains the view. For a child view, which isn't in any stack, this is always the default
    /// layer.
    Handle<ViewLayer> layer;
    Handle<ManagedView> parent;
    std::vector<Ref<ManagedView>> children;

    /// The type of the transition that began last. Null before the first transition.
    std::optional<TransitionType> latestTransition;
    bool isInTransition = false;
    /// Counts the view's transitions, so that an animation that ends late can't end the transition that came after it.
    int transitionCount = 0;
    bool wasShown = false;
};

/// One layer of `ViewManager`, with its stack of root views. The last view in the stack is on top.
struct ViewLayer : Object {
    const std::string& Key() const { return config->key; }
    int SortingOrder() const { return config->sortingOrder; }

    /// Null when the stack is empty.
    Ref<ManagedView> Top() const { return stack.empty() ? nullptr : stack.back(); }
    /// The top view. Null if the stack is empty, or while that view is loading.
    Ref<ManagedView> LoadedTop() const;
    /// The position of the view in the stack, or -1 if the view isn't in it.
    int IndexOf(const ManagedView& view) const;

    bool IsFullScreen() const;
    /// Shows or hides the top view, if it has loaded. The views beneath it don't change.
    void SetVisible(bool visible);
    int SortingOrderAt(int index) const { return config->sortingOrder + index * config->sortingOrderInterval + 1; }
    void UpdateSortingOrders();
    /// Moves the layer's input mask directly beneath the top view, and disables the mask if there is no view.
    void UpdateInputMask();

    Ref<ViewManagerLayerConfig> config;
    /// The canvas that contains the views of this layer, and its node.
    Handle<ViewManagerLayerHandle> container;
    Handle<SceneNode> node;
    std::vector<Ref<ManagedView>> stack;
};

} // namespace Nuvo
