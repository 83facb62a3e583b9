/*
 * Answers questions about views and layers without changing them. Most queries start from a hash:
 * `Find` skips dismissed views, while `LayerOf` accepts any view that is still registered. Child
 * views are in no layer's stack, so questions of layer and position are answered through their
 * root view.
 */
#include "ui/views/view_layer.h"
#include "ui/views/view_manager.h"

namespace Nuvo {

// A dismissed view can still be registered under its hash, so the state is checked as well.
ViewManager::View ViewManager::Find(ViewHash hash) const {
    const View view = views.Get(hash);
    return view && view->state != ManagedView::State::Dismissed ? view : nullptr;
}

// Uses the layer of the root, because a child's own `layer` is only the default one that supplies
// its transition.
Handle<ViewLayer> ViewManager::LayerOf(ViewHash hash) const {
    const View view = views.Get(hash);
    return view ? view->Root().layer : nullptr;
}

const Ref<ViewManagerLayerConfig>& ViewManager::GetLayerConfig(const std::string& layerName) const {
    return ResolveLayer(layerName).config;
}

Ref<ITransitionAction> ViewManager::GetLayerTransitionAction(const std::string& layerName,
                                                             Ref<ITransitionAction> overrideAction) const {
    if (overrideAction)
        return overrideAction;
    return GetLayerConfig(layerName)->transitionAction;
}

Dictionary<std::string, Handle<RectTransform>> ViewManager::LayerParentTransformMap() const {
    Dictionary<std::string, Handle<RectTransform>> parents;
    for (const auto& [key, layer] : layers) {
        if (layer->container)
            parents.Add(key, &layer->container->GetRectTransform());
    }
    return parents;
}

// Takes the exact key and doesn't go through `ResolveLayer`. An unknown key gives an empty list.
// Views that are still loading are included, since they join the stack before they have loaded.
std::vector<ViewHash> ViewManager::GetAllViewsInLayer(const std::string& layerKey) const {
    std::vector<ViewHash> hashes;
    if (const Ref<ViewLayer> layer = layers.Get(layerKey)) {
        for (const View& view : layer->stack)
            hashes.push_back(view->hash);
    }
    return hashes;
}

int ViewManager::GetViewCountInLayer(const std::string& layerKey) const {
    return static_cast<int>(GetAllViewsInLayer(layerKey).size());
}

std::optional<std::string> ViewManager::GetLayerFromView(ViewHash hash) const {
    const Handle<ViewLayer> layer = LayerOf(hash);
    return layer ? std::optional(layer->Key()) : std::nullopt;
}

// Null for an unknown or dismissed view, and also once the view has loaded, because
// `AttachController` clears the operation.
Ref<SizeOperationHandle> ViewManager::GetLoadingViewHandle(ViewHash hash) const {
    const View view = Find(hash);
    return view ? view->loadOperation : nullptr;
}

bool ViewManager::IsViewOnTop(ViewHash hash, bool careAboutVisibility) const {
    const Handle<ViewLayer> layer = LayerOf(hash);
    // `topLayers` are the layers with views whose input no higher layer blocks.
    if (!layer || !topLayers.Contains(layer->Key()))
        return false;
    const View view = views.At(hash);
    // A child view isn't in the layer's stack, so it needn't be the top view.
    if (!view->parent && layer->Top() != view)
        return false;
    if (!careAboutVisibility)
        return true;
    // A view that is still loading has no controller to ask and counts as not hidden, so it can be
    // on top even if `careAboutVisibility` is true.
    const bool isHidden = view->IsLoaded() && !view->controller->IsVisible();
    return !isHidden;
}

// For a child view, this counts the root views in its layer, not its siblings or its parent.
bool ViewManager::IsTopViewOnAnotherView(ViewHash hash) const {
    return IsViewOnTop(hash) && LayerOf(hash)->stack.size() > 1;
}

// Unlike `IsViewOnTop`, this ignores whether a higher layer blocks the input, and a view that is
// still loading gives false.
bool ViewManager::IsViewVisibleOnScreen(ViewHash hash) const {
    const View view = Find(hash);
    return view && view->IsLoaded() && (view->parent || view->layer->Top() == view) && view->controller->IsVisible();
}

ViewHash ViewManager::ViewOnTop(ViewHash firstView, ViewHash secondView) const {
    const Handle<ViewLayer> firstLayer = LayerOf(firstView);
    const Handle<ViewLayer> secondLayer = LayerOf(secondView);
    // If only one view has a layer, that view wins. If neither has one, the result is `firstView`.
    if (!firstLayer || !secondLayer)
        return secondLayer ? secondView : firstView;
    // `At` is used only after both layers were found, so both hashes are registered. With a stack
    // of A and then B, B has the higher index, so `ViewOnTop(A, B)` returns B.
    const auto indexInStack = [&](ViewHash hash) { return LayerOf(hash)->IndexOf(views.At(hash)->Root()); };
    const bool areInSameLayer = firstLayer == secondLayer;
    const bool isSecondLayerHigher = secondLayer->SortingOrder() > firstLayer->SortingOrder();
    const bool isSecondHigher =
        areInSameLayer ? indexInStack(secondView) > indexInStack(firstView) : isSecondLayerHigher;
    // A child view has the same place as its parent, but is drawn in front of it.
    const bool isSecondChildOfFirst = IsParentView(firstView, secondView);
    // On a tie the first view wins. This covers a first view that is a child of the second, as
    // both share one index, and different layers with equal sorting orders.
    return isSecondHigher || isSecondChildOfFirst ? secondView : firstView;
}

ViewHash ViewManager::GetRootView(ViewHash hash) const {
    const View view = views.Get(hash);
    return view ? view->Root().hash : hash;
}

bool ViewManager::IsParentView(ViewHash ancestor, ViewHash view) const {
    // Starts at the parent, so a view isn't its own ancestor. The depth limit ends the loop even
    // if the chain of parents is very long or circular.
    Handle<ManagedView> current = views.Get(view);
    for (int depth = 0; current && depth < ManagedView::MAX_RECURSION_DEPTH; ++depth) {
        current = current->parent;
        if (current && current->hash == ancestor)
            return true;
    }
    return false;
}

} // namespace Nuvo
