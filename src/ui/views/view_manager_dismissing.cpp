#include "foundation/logging/logging.h"
#include "ui/views/view_layer.h"
#include "ui/views/view_manager.h"

namespace Nuvo {

void ViewManager::RemoveView(const View& view, bool mayAnimate) {
    if (view->state == ManagedView::State::Dismissed)
        return;
    if (view->parent)
        RemoveChildView(view, mayAnimate);
    else
        RemoveRootView(view, mayAnimate);
}

void ViewManager::RemoveChildView(const View& view, bool mayAnimate) {
    const ManagedView& root = view->Root();
    const bool isCovered = root.layer->Top() != &root;
    std::erase(view->parent->children, view);
    Unregister(view);
    Dismiss(view, mayAnimate && !isCovered);
}

void ViewManager::RemoveRootView(const View& view, bool mayAnimate) {
    ViewLayer& layer = *view->layer;
    const bool wasTop = layer.Top() == view;
    const bool wasLoading = view->IsLoading();
    const bool animated = mayAnimate && wasTop && !wasLoading;

    // The number of views in the stack can decide which animation is used. So in an animated dismissal, `Dismiss` calls
    // `Unregister` as soon as the animation was chosen. The second call then does nothing, but other dismissals need
    // it.
    Dismiss(view, animated, /*onAnimationStart=*/{this, [this, view] { Unregister(view); }});
    Unregister(view);
    // After an animation, `FinishTransition` updates the input mask. The other views keep their orders, because only
    // the top view is animated.
    if (!animated)
        layer.UpdateSortingOrders();

    const View newTop = wasTop ? layer.LoadedTop() : nullptr;
    const bool hasMissedPresentation = newTop && wasLoading && !newTop->wasShown;
    const bool isNewTopVisible = newTop && newTop->latestTransition && IsShowTransition(*newTop->latestTransition);
    if (hasMissedPresentation)
        PresentOnTop(newTop);
    else if (newTop && !isNewTopVisible)
        StartTransition(newTop, TransitionType::Reveal);
    else if (wasTop && !animated)
        UpdateLayerVisibility();

    std::erase(navigationStack, view);
    UpdateTopLayers();
    onLayerStackChanged.NotifyObserversSafe();
}

/// Dismisses the view and its children. Callers unregister the view itself, and this function its children. A view that
/// is still loading is released as soon as it has loaded.
void ViewManager::Dismiss(const View& view, bool animated, TransitionCallback onAnimationStart) {
    const ManagedView::State previousState = std::exchange(view->state, ManagedView::State::Dismissed);
    view->loadOperation = nullptr;
    view->args.Clear();
    if (previousState != ManagedView::State::Loaded)
        return;
    for (const View& child : std::exchange(view->children, {})) {
        Unregister(child);
        Dismiss(child, animated);
    }
    if (animated) {
        StartTransition(view, TransitionType::Dismiss, std::move(onAnimationStart));
        // The view is cleaned up when the transition ends. Until then, it ignores taps, so that a second tap can't
        // repeat an action. This isn't done in a layer without an input mask, because the tap would reach what is
        // behind the view.
        if (view->controller && view->Root().layer->config->inputBlockingType != InputBlockingType::None)
            view->controller->RootCanvasGroup().SetBlocksRaycasts(false);
        return;
    }
    // Ends the previous transition, if it is still running. This doesn't clean up the view, because that transition is
    // no dismissal.
    FinishTransition(view);
    view->controller->OnViewControllerWillTransition(TransitionType::Dismiss);
    view->controller->CleanUp();
}

void ViewManager::Unregister(const View& view) {
    std::erase(view->layer->stack, view);
    // Removes only this view from `views`. A listener may have presented the same view again, with the same hash.
    if (views.Get(view->hash) == view)
        views.Remove(view->hash);
}

void ViewManager::OnViewDestroyed(ViewController& controller) {
    const View view = Find(controller.viewHash);
    // `Find` doesn't return a view that is already being dismissed.
    const bool isRegistered = view && view->controller == &controller;
    if (!isRegistered)
        return;
    Logging::LogError("Manual destruction of view: {0} detected. Views should not be removed this way!",
                      controller.Name());
    RemoveView(view, /*mayAnimate=*/false);
}

void ViewManager::DismissView(ViewHash hash) {
    if (const View view = Find(hash))
        RemoveView(view);
}

bool ViewManager::DismissView(const std::string& layerName) {
    const View top = ResolveLayer(layerName).Top();
    if (top)
        RemoveView(top);
    return top != nullptr;
}

bool ViewManager::DismissViewIfNotLoading(const std::string& layerName) {
    const ViewLayer& layer = ResolveLayer(layerName);
    return layer.LoadedTop() && DismissView(layer.Key());
}

bool ViewManager::DismissTopViewInTopLayer() {
    // Goes from the highest layer down, but skips some layers, such as the one for toasts. So a toast doesn't keep the
    // player from closing the view beneath it.
    for (const auto& [key, layer] : layers) {
        const View top = layer->config->dismissableOnEscape ? layer->LoadedTop() : nullptr;
        if (!top)
            continue;
        RemoveView(top);
        return true;
    }
    return false;
}

bool ViewManager::DismissTopNavigableView() {
    if (navigationStack.empty())
        return false;
    // Passes a copy, because `RemoveView` erases the view from `navigationStack`.
    RemoveView(View(navigationStack.back()));
    return true;
}

void ViewManager::DismissAllViewsIn(ViewLayer& layer, ViewHash keptView) {
    for (const View& view : std::vector(layer.stack.rbegin(), layer.stack.rend())) {
        if (view->hash != keptView)
            RemoveView(view);
    }
}

void ViewManager::DismissAllViews() {
    for (const Ref<ViewLayer>& layer : layersByFirstUse.ToVector())
        DismissAllViewsIn(*layer);
}

void ViewManager::DismissAllNavigableViews() {
    for (const View& view : std::vector(navigationStack.rbegin(), navigationStack.rend()))
        RemoveView(view);
}

void ViewManager::DismissAllViewsInLayer(const std::string& layerName) {
    DismissAllViewsIn(ResolveLayer(layerName));
}

void ViewManager::DismissAllViewsInViewLayer(ViewHash hash) {
    DismissAllViewsInLayer(GetLayerFromView(hash).value_or(""));
}

void ViewManager::DismissAllViewsInLayerGroup(const std::string& groupKey) {
    DismissAllViewsInLayerGroup(FindGroup("DismissAllViewsInLayerGroup", groupKey));
}

void ViewManager::DismissAllViewsInLayerGroup(const LayerGroup& group) {
    if (!group)
        return;
    for (const std::string& layerName : group->layerNames)
        DismissAllViewsInLayer(layerName);
}

void ViewManager::DismissAllViewsAboveView(ViewHash hash) {
    const View view = Find(hash);
    if (!view || view->parent)
        return;
    const ViewLayer& layer = *view->layer;
    for (const View& above : std::vector(layer.stack.begin() + layer.IndexOf(*view) + 1, layer.stack.end()))
        RemoveView(above);
}

void ViewManager::DismissAllViewsAboveLayer(const std::string& layerName, ViewHash keptView) {
    if (layerName.empty())
        Logging::LogError("DismissAllViewsAboveLayer - Layer invalid. Using default layer.");
    const int order = ResolveLayer(layerName).SortingOrder();
    for (const auto& [key, layer] : layers) {
        if (layer->SortingOrder() > order && !layer->config->mustBeAnswered)
            DismissAllViewsIn(*layer, keptView);
    }
}

void ViewManager::DismissAllViewsInLayersBelowLayer(const std::string& layerName) {
    const int order = ResolveLayer(layerName).SortingOrder();
    for (const Ref<ViewLayer>& layer : layersByFirstUse.ToVector()) {
        if (layer->Key() != layerName && layer->config->dismissableOnEscape && layer->SortingOrder() <= order)
            DismissAllViewsIn(*layer);
    }
}

void ViewManager::DismissAllViewsInLayersBelowViewLayer(ViewHash hash) {
    DismissAllViewsInLayersBelowLayer(GetLayerFromView(hash).value_or(""));
}

} // namespace Nuvo
