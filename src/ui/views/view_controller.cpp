/*
 * Keeps the state of one view: its identity, visibility, sorting order and events. `Setup` stores
 * the identity and raises the first event, the two transition methods notify listeners before and
 * after each change, and `CleanUp` ends the view's life. `manager` links the view to its owner.
 * While it is set, a failing listener leads to a dismissal, and the destruction of the node is
 * reported.
 */
#include "ui/views/view_controller.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"
#include "ui/views/view_manager.h"

namespace Nuvo {

void ViewController::OnAttached() {
    UIComponent::OnAttached();
    // The other methods use the canvas and the group without a null check, so both must exist from
    // here on.
    rootCanvas = Node().GetOrAddComponent<Canvas>();
    rootCanvasGroup = Node().GetOrAddComponent<CanvasGroup>();
}

RectTransform& ViewController::TransitionTransform() const {
    return transitionTransform ? *transitionTransform : GetRectTransform();
}

Ref<ITransitionAction> ViewController::TransitionAction() const {
    // The component takes precedence if the XML sets both kinds of transition.
    if (transitionBehaviour)
        return transitionBehaviour;
    return transitionAction;
}

std::optional<bool> ViewController::IsFullScreen() const {
    if (fullScreenSetting == FullScreenSetting::UNSPECIFIED)
        return std::nullopt;
    return fullScreenSetting == FullScreenSetting::YES;
}

bool ViewController::IsVisible() const {
    return rootCanvas->IsEnabled();
}

void ViewController::SetVisible(bool visible) {
    rootCanvas->SetEnabled(visible);
    rootCanvasGroup->SetInteractable(visible);
    rootCanvasGroup->SetBlocksRaycasts(visible);
    // Without an order of its own, the view must stay a part of its parent's canvas.
    if (visible && sortingOrder.has_value())
        rootCanvas->SetOverrideSorting(true);
    SetSortingOrder(sortingOrder); // Without an order, this turns the override off.
}

// Remembers the order, because `SetVisible` applies it again. Given an order, this leaves the
// override as it is; only `SetVisible(true)` turns it on.
void ViewController::SetSortingOrder(std::optional<int> order) {
    sortingOrder = order;
    if (order)
        rootCanvas->SetSortingOrder(*order);
    else
        rootCanvas->SetOverrideSorting(false);
}

void ViewController::AddWillTransitionEventListener(const TransitionListener& listener) {
    if (listener)
        onWillTransition.Add(listener);
}

void ViewController::AddDidTransitionEventListener(const TransitionListener& listener) {
    if (listener)
        onDidTransition.Add(listener);
}

void ViewController::Setup(ViewHash hash, ViewHash typeHash, std::string address, const ListRef& args) {
    // The identity is stored before the event, so that listeners can already read it.
    viewHash = hash;
    viewTypeHash = typeHash;
    viewAddress = std::move(address);
    onSetup.Invoke(args);
}

bool ViewController::OnViewControllerWillTransition(TransitionType type) {
    return NotifyListeners(onWillTransition, "_onWillTransition", type);
}

bool ViewController::OnViewControllerDidTransition(TransitionType type) {
    return NotifyListeners(onDidTransition, "_onDidTransition", type);
}

bool ViewController::NotifyListeners(const SceneEvent<TransitionType>& event, std::string_view eventName,
                                     TransitionType type) {
    bool hasFailed = false;
    const auto report = [&](const std::exception& error, bool) {
        Logging::LogException(error, this, "Failed to invoke {0} action in {1}", eventName, Name());
        hasFailed = true;
    };
    event.InvokeSafe(report, type);
    // After an error, the view may not work properly, so it is dismissed.
    if (hasFailed && manager && type != TransitionType::Dismiss)
        manager->DismissView(viewHash);
    return !hasFailed;
}

void ViewController::CleanUp() {
    // Must come first. With the link cut, `OnDestroy` doesn't report the view that is released
    // below, and a failing listener can't ask for another dismissal.
    manager = nullptr;
    SetVisible(false);
    OnViewControllerDidTransition(TransitionType::Dismiss);
    // Runs before the release, while the node and its components still exist for the listeners.
    Teardown();
    AssetManager::ReleaseInstance(&Node());
}

void ViewController::OnDestroy() {
    // Reached only if the node is destroyed without `CleanUp`, so that the manager learns that the
    // view is gone.
    if (manager)
        manager->OnViewDestroyed(*this);
}

void ViewController::Describe(Fields<ViewController>& fields) {
    fields.Add("fullScreen", &ViewController::fullScreenSetting)
        .Add("transition", &ViewController::transitionAction)
        .Add("transitionBehaviour", &ViewController::transitionBehaviour)
        .Add("transitionTransform", &ViewController::transitionTransform)
        .Add("onSetup", &ViewController::onSetup)
        .Add("onTeardown", &ViewController::onTeardown)
        .Add("onWillTransition", &ViewController::onWillTransition)
        .Add("onDidTransition", &ViewController::onDidTransition);
}

} // namespace Nuvo
