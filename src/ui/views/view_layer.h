#pragma once

#include "ui/assets/size_operation_handle.h"
#include "ui/views/view_controller.h"
#include "ui/views/view_manager_layer_config.h"
#include "ui/views/view_manager_layer_handle.h"

namespace Nuvo {

struct ViewLayer;

/// What `ViewManager` knows of one presentation of a view.
struct ManagedView : Object {
    enum class State { Loading, Loaded, Dismissed };

    static constexpr int MAX_RECURSION_DEPTH = 128;

    bool IsLoading() const { return state == State::Loading; }
    bool IsLoaded() const { return state == State::Loaded; }
    /// Itself unless it is a child view.
    const ManagedView& Root() const;

    ViewHash hash;
    ViewHash typeHash;
    /// Held so that no other argument can take on the identity of one of these.
    ValueList args;
    State state = State::Loading;
    /// Opened by what the player did in that very frame.
    bool isAsked = false;
    /// Set while it is loading.
    Ref<SizeOperationHandle> load;
    Handle<ViewController> controller;

    /// The layer whose stack it is in; for a child view, the one whose transition it borrows.
    Handle<ViewLayer> layer;
    Handle<ManagedView> parent;
    std::vector<Ref<ManagedView>> children;

    /// The one that began last; none until it is first shown or covered.
    std::optional<TransitionType> transition;
    bool isInTransition = false;
    /// Tells the end of the present transition from the late end of an earlier one.
    int transitionCount = 0;
    bool wasShown = false;
};

/// One layer of `ViewManager` with its stack of root views, bottom first.
struct ViewLayer : Object {
    const std::string& Key() const { return config->key; }
    int SortingOrder() const { return config->sortingOrder; }

    /// Null when the stack is empty.
    Ref<ManagedView> Top() const { return stack.empty() ? nullptr : stack.back(); }
    /// Null too while that view is loading.
    Ref<ManagedView> LoadedTop() const;
    /// -1 when it is not in the stack.
    int IndexOf(const ManagedView& view) const;

    bool IsFullScreen() const;
    /// The views beneath the top one are invisible anyway.
    void SetVisible(bool visible);
    int SortingOrderAt(int index) const { return config->sortingOrder + index * config->sortingOrderInterval + 1; }
    void UpdateSortingOrders();
    /// Puts the mask just beneath the top view.
    void UpdateInputMask();

    Ref<ViewManagerLayerConfig> config;
    Handle<ViewManagerLayerHandle> handle;
    /// Its handle's node.
    Handle<SceneNode> node;
    std::vector<Ref<ManagedView>> stack;
};

} // namespace Nuvo
