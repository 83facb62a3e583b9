#include "ui/views/view_layer.h"
#include "ui/views/view_manager.h"

namespace Nuvo {

void ViewManager::StartTransition(const View& view, TransitionType type, TransitionCallback onWill) {
    // Ends the previous transition first, so that its listeners are notified before the new one starts. Any listener
    // may dismiss the view, so `isAbandoned` is checked after each notification.
    const bool isDismissal = type == TransitionType::Dismiss;
    const auto isAbandoned = [&] { return !isDismissal && !view->IsLoaded(); };
    if (!isAbandoned())
        FinishTransition(view);
    if (isAbandoned())
        return;

    const int count = ++view->transitionCount;
    view->transition = type;
    view->wasShown |= IsShowTransition(type);
    view->controller->OnViewControllerWillTransition(type);
    UpdateLayerVisibility(view->layer.Get());
    if (isAbandoned() || view->transitionCount != count)
        return;
    view->isInTransition = true;
    if (!RunLogged(view->controller.Get(), [&] { InvokeTransitionAction(view, type, onWill); })) {
        onWill.InvokeIfSet();
        FinishTransition(view);
    }
}

void ViewManager::InvokeTransitionAction(const View& view, TransitionType type, TransitionCallback onWill) {
    ViewController& controller = *view->controller;
    Ref<ITransitionAction> action = GetLayerTransitionAction(view->layer->Key(), controller.TransitionAction());
    if (!action) {
        if (type == TransitionType::Present || type == TransitionType::Dismiss)
            Console::LogError("Transition Action is null for view " + controller.Name() +
                              ". Set it on the view controller or set it in the layer config.");
        action = New<TransitionActionStatic>();
    }
    const auto onDid = [this, view, count = view->transitionCount] {
        if (view->transitionCount == count)
            FinishTransition(view);
    };
    const Rect area = view->layer->handle->GetRectTransform().LocalRect();
    action->Invoke(type, controller, area, std::move(onWill), {this, onDid});
}

void ViewManager::FinishTransition(const View& view) {
    if (!std::exchange(view->isInTransition, false))
        return;
    const TransitionType type = *view->transition;
    if (const Handle<ViewController> controller = view->controller) {
        if (type == TransitionType::Cover)
            controller->SetVisible(false);
        if (type == TransitionType::Dismiss)
            controller->CleanUp();
        else
            controller->OnViewControllerDidTransition(type);
    }
    if (type == TransitionType::Dismiss)
        view->layer->UpdateInputMask();
    UpdateLayerVisibility();
}

} // namespace Nuvo
