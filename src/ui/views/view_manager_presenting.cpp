#include "engine/input/event_system.h"
#include "engine/input/tap_guard.h"
#include "foundation/logging/logging.h"
#include "ui/assets/asset_manager.h"
#include "ui/views/view_layer.h"
#include "ui/views/view_manager.h"

#include <algorithm>

namespace Nuvo {
namespace {

ViewController::TransitionListener OnlyFor(TransitionType wanted, Callback<> callback) {
    return [=](TransitionType type) {
        if (type == wanted)
            callback.InvokeIfSet();
    };
}

/// Whether a touch has ended or a key was pressed in this frame. A view that opens in the same frame was probably
/// opened by the player.
bool IsPlayerActing() {
    return !Input::Keystrokes().empty() ||
           std::ranges::count(Input::Pointers(), PointerPhase::Ended, &Pointer::phase) > 0;
}

void StretchOverParent(RectTransform& rect) {
    // Keeps the margins of a view that already stretches over its parent. `SetAnchors` would remove them.
    if (rect.AnchorMin() != Vector2{0, 0} || rect.AnchorMax() != Vector2{1, 1})
        rect.SetAnchors(AnchorPreset::Stretch);
    rect.SetPivot({0.5f, 0.5f});
}

} // namespace

ViewHash ViewManager::PresentView(const ViewLayerPair& layerPair, const ListRef& args) {
    return PresentView(layerPair.viewAddress, layerPair.layerName, args);
}

ViewHash ViewManager::PresentView(const std::string& viewAddress, const std::string& layerName, const ListRef& args) {
    return PresentView(viewAddress, layerName, /*onWillTransition=*/nullptr, /*onDidTransition=*/nullptr, args);
}

ViewHash ViewManager::PresentView(const ViewLayerPair& layerPair, Callback<> onWillPresent, Callback<> onDidDismiss,
                                  const ListRef& args) {
    return PresentView(layerPair.viewAddress, layerPair.layerName, OnlyFor(TransitionType::Present, onWillPresent),
                       OnlyFor(TransitionType::Dismiss, onDidDismiss), args);
}

ViewHash ViewManager::PresentView(const ViewLayerPair& layerPair, Callback<> onDidPresent, const ListRef& args) {
    return PresentView(layerPair.viewAddress, layerPair.layerName, /*onWillTransition=*/nullptr,
                       OnlyFor(TransitionType::Present, onDidPresent), args);
}

ViewHash ViewManager::PresentView(const std::string& viewAddress, const std::string& layerName,
                                  TransitionListener onWillTransition, TransitionListener onDidTransition,
                                  const ListRef& args) {
    ViewLayer& layer = ResolveLayer(layerName);
    const ViewHash hash = ViewHash::OfView(viewAddress, layer.Key(), args);
    const bool isAlreadyOpen = Find(hash) != nullptr;
    if (isAlreadyOpen)
        return hash;

    const auto onLoaded = [=, this](const View& view, ViewController& controller) {
        controller.AddWillTransitionEventListener(onWillTransition);
        controller.AddDidTransitionEventListener(onDidTransition);
        if (view) {
            AttachController(view, controller);
            ShowRootView(view, viewAddress, args);
        } else {
            // The view was dismissed while it was loading.
            controller.OnViewControllerWillTransition(TransitionType::Dismiss);
            controller.CleanUp();
        }
    };
    // `onLoaded` runs later, after the view has been added to its layer.
    const View view = StartLoading(viewAddress, layer.Key(), args, layer.node, onLoaded);
    view->layer = &layer;
    layer.stack.push_back(view);
    layersByFirstUse.Add(&layer);
    if (IsNavigable(layer))
        navigationStack.push_back(view);
    UpdateTopLayers();
    onLayerStackChanged.NotifyObserversSafe();
    layer.UpdateInputMask();
    return hash;
}

// `scope` is the key of the view's layer. For a child view, it stands for the parent.
ViewManager::View ViewManager::StartLoading(const std::string& address, const std::string& scope, const ListRef& args,
                                            Handle<SceneNode> parent, LoadCallback onLoaded) {
    const View view = New<ManagedView>();
    view->hash = ViewHash::OfView(address, scope, args);
    view->typeHash = ViewHash::OfType(address, scope);
    view->args = args.Clone();
    view->isOpenedByPlayer = IsPlayerActing();
    views.Set(view->hash, view);

    const auto onInstance = [this, weakView = Handle<ManagedView>(view), onLoaded](Handle<SceneNode> instance) {
        // Null if the view was dismissed while it was loading. If `onLoaded` receives null, it releases the instance.
        const View pendingView = weakView && weakView->IsLoading() ? weakView.Lock() : nullptr;
        if (const Handle<ViewController> controller = instance ? instance->GetComponent<ViewController>() : nullptr)
            return onLoaded(pendingView, *controller);
        if (instance)
            Logging::LogError(instance.Get(), "A view needs a ViewController on its root");
        AssetManager::ReleaseInstance(instance);
        if (pendingView)
            RemoveView(pendingView);
    };
    // The loading screen can show how many bytes this operation downloads. `CleanUp` releases the instance of a loaded
    // view.
    view->loadOperation =
        AssetManager::InstantiateWithSize(address, /*releaseOnDestroy=*/false, {this, onInstance}, std::move(parent));
    return view;
}

void ViewManager::AttachController(const View& view, ViewController& controller) {
    view->state = ManagedView::State::Loaded;
    view->loadOperation = nullptr;
    view->controller = &controller;
    controller.manager = this;
    controller.SetVisible(false);
}

/// Passes the view its arguments and its hashes. Returns false if the view was dismissed meanwhile.
bool ViewManager::SetUpView(const View& view, const std::string& address, const ListRef& args) {
    try {
        view->controller->Setup(view->hash, view->typeHash, address, args);
    } catch (const std::exception& error) {
        Logging::LogException(error, view->controller.Get(), "Error on ViewController Setup");
        RemoveView(view);
    }
    return view->IsLoaded();
}

void ViewManager::ShowRootView(const View& view, const std::string& address, const ListRef& args) {
    const ViewLayer& layer = *view->layer;
    StretchOverParent(view->controller->GetRectTransform());
    view->controller->SetSortingOrder(layer.SortingOrderAt(layer.IndexOf(*view)));
    if (SetUpView(view, address, args) && layer.Top() == view && !view->wasShown)
        PresentOnTop(view);
}

void ViewManager::PresentOnTop(const View& view) {
    std::vector<View> viewsBeneath = view->layer->stack;
    viewsBeneath.pop_back();
    // Covers all views of this layer that are still visible. Usually this is the next view beneath. If that one was
    // never shown, a view further down can still be visible. The next view beneath is notified even if it isn't
    // visible. `StartTransition` ignores views that haven't loaded.
    for (const View& viewBeneath : viewsBeneath) {
        const bool isShown = viewBeneath->latestTransition && IsShowTransition(*viewBeneath->latestTransition);
        const bool isNextBeneath = viewBeneath == viewsBeneath.back();
        if (isShown || isNextBeneath)
            StartTransition(viewBeneath, TransitionType::Cover);
    }
    // If the player may not expect this view, and it blocks the input behind it, it ignores taps for a moment. They may
    // have been meant for the screen before.
    if (!view->isOpenedByPlayer && view->layer->config->inputBlockingType != InputBlockingType::None)
        EventSystem::TheTapGuard().OnScreenOpenedItself(*view->layer->node);
    StartTransition(view, TransitionType::Present);
}

ViewHash ViewManager::RefreshTopOrPresentView(const std::string& viewAddress, const std::string& layerName,
                                              const ListRef& args) {
    const ViewLayer& layer = ResolveLayer(layerName);
    const ViewHash hash = ViewHash::OfView(viewAddress, layer.Key(), args);
    const View top = layer.LoadedTop();
    const bool isAlreadyOpen = Find(hash) != nullptr;
    if (isAlreadyOpen)
        return hash;
    if (!top || top->typeHash != ViewHash::OfType(viewAddress, layer.Key()))
        return PresentView(viewAddress, layer.Key(), args);

    // The top view is of the requested type, and only its arguments differ. So it is reused.
    views.Remove(top->hash);
    top->hash = hash;
    views.Set(hash, top);
    top->args = args.Clone();
    if (std::erase(navigationStack, top) > 0)
        navigationStack.push_back(top);
    // Pretends that the view is covered and revealed. This stops its populator and starts it again, so that it uses the
    // new arguments. If a step fails, the view is dismissed.
    if (SetUpView(top, viewAddress, args) && top->controller->OnViewControllerDidTransition(TransitionType::Cover))
        top->controller->OnViewControllerWillTransition(TransitionType::Reveal);
    return hash;
}

ViewHash ViewManager::ReplaceView(const ViewLayerPair& layerPair, const ListRef& args) {
    const ViewLayer& layer = ResolveLayer(layerPair.layerName);
    const View previous = layer.Top();
    const ViewHash hash = PresentView(layerPair.viewAddress, layer.Key(), args);
    // If the same view was already on top, `PresentView` has kept it.
    if (previous && previous->hash != hash)
        RemoveView(previous);
    return hash;
}

ViewHash ViewManager::PresentChildView(const std::string& assetName, ViewController& parent, Vector2 position,
                                       const ListRef& args) {
    return PresentChildViewAttachedToTransform(assetName, parent, parent.Node(), Vector3::FromXY(position, 0),
                                               /*useGlobalPosition=*/false, args);
}

ViewHash ViewManager::PresentChildViewAttachedToTransform(const std::string& assetName, ViewController& parent,
                                                          SceneNode& target, Vector3 position, bool useGlobalPosition,
                                                          const ListRef& args) {
    const std::string scope = std::to_string(reinterpret_cast<uintptr_t>(&parent));
    const ViewHash hash = ViewHash::OfView(assetName, scope, args);
    const View parentView = Find(parent.viewHash);
    const bool isAlreadyOpen = Find(hash) != nullptr;
    const bool isParentOpen = parentView && parentView->controller == &parent;
    if (isAlreadyOpen || !isParentOpen)
        return hash;

    const auto onLoaded = [=, this](const View& view, ViewController& controller) {
        // Callers can't pass listeners for a child view, so no caller needs to be notified if the view was dismissed
        // while it was loading.
        const bool wasDismissed = !view;
        if (wasDismissed)
            return AssetManager::ReleaseInstance(&controller.Node());
        AttachController(view, controller);
        if (useGlobalPosition)
            controller.TransitionTransform().Node().SetPosition(position);
        else
            controller.TransitionTransform().SetAnchoredPosition({position.x, position.y});
        if (SetUpView(view, /*address=*/"", args))
            StartTransition(view, TransitionType::Present);
    };
    const View view = StartLoading(assetName, scope, args, &target, onLoaded);
    // A child view isn't in any layer's stack. If it has no transition of its own, it uses that of the default layer.
    view->layer = &ResolveLayer(/*layerName=*/"");
    view->parent = parentView;
    parentView->children.push_back(view);
    return hash;
}

void ViewManager::PerformAction(ViewHash hash, Callback<void(Handle<ViewController>)> action) {
    const View view = Find(hash);
    if (!view)
        return;
    if (view->IsLoaded())
        return action(view->controller);
    const auto performAfterLoading = [action](const Ref<IOperationHandle>& load) {
        const Handle<SceneNode> instance = load.As<OperationHandle>()->Result<SceneNode>();
        action(instance ? instance->GetComponent<ViewController>() : nullptr);
    };
    // Only one of these events occurs. If loading has failed, it is `OnUnavailable`, and the action receives null.
    view->loadOperation->OnCompleted().Add(performAfterLoading);
    view->loadOperation->OnUnavailable().Add(performAfterLoading);
}

} // namespace Nuvo
