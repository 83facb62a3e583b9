#include "ui/views/view_layer.h"
#include "ui/views/view_manager.h"

namespace Nuvo {

void ViewManager::StartTransition(const View& view, TransitionType type, TransitionCallback onStart) {
    // Ignores a view that is still loading. If the view has been dismissed in the meantime, for example by a listener,
    // only the transition of its dismissal may start.
    const bool isDismissal = type == TransitionType::Dismiss;
    const auto isAbandoned = [&] { return !isDismissal && !view->IsLoaded(); };
    if (isAbandoned())
        return;
    FinishTransition(view);
    if (isAbandoned())
        return;

    const int transitionNumber = ++view->transitionCount;
    view->latestTransition = type;
    view->wasShown |= IsShowTransition(type);
    view->controller->OnViewControllerWillTransition(type);
    UpdateLayerVisibility(view->layer.Get());
    const bool hasListenerStartedAnother = view->transitionCount != transitionNumber;
    if (isAbandoned() || hasListenerStartedAnother)
        return;
    view->isInTransition = true;
    if (!RunAndLogErrors(view->controller.Get(), [&] { InvokeTransitionAction(view, type, onStart); })) {
        // The transition has thrown an exception, so it ends immediately. `onStart` may have run already, but a second
        // time does no harm.
        onStart.InvokeIfSet();
        FinishTransition(view);
    }
}

void ViewManager::InvokeTransitionAction(const View& view, TransitionType type, TransitionCallback onStart) {
    ViewController& controller = *view->controller;
    Ref<ITransitionAction> action =
        GetLayerTransitionAction(view->layer->Key(), /*overrideAction=*/controller.TransitionAction());
    if (!action) {
        // Only opening and closing a view requires an action.
        if (type == TransitionType::Present || type == TransitionType::Dismiss)
            Console::LogError("Transition Action is null for view " + controller.Name() +
                              ". Set it on the view controller or set it in the layer config.");
        action = New<TransitionActionStatic>();
    }
    const auto onEnd = [this, view, transitionNumber = view->transitionCount] {
        const bool isStillCurrent = view->transitionCount == transitionNumber;
        if (isStillCurrent)
            FinishTransition(view);
    };
    const Rect area = view->layer->container->GetRectTransform().LocalRect();
    action->Invoke(type, controller, area, std::move(onStart), {this, onEnd});
}

void ViewManager::FinishTransition(const View& view) {
    if (!view->isInTransition)
        return;
    view->isInTransition = false;
    const TransitionType type = *view->latestTransition;
    if (const Handle<ViewController> controller = view->controller) {
        if (type == TransitionType::Cover)
            controller->SetVisible(false);
        if (type == TransitionType::Dismiss)
            controller->CleanUp(); // This also notifies the listeners.
        else
            controller->OnViewControllerDidTransition(type);
    }
    if (type == TransitionType::Dismiss)
        view->layer->UpdateInputMask();
    UpdateLayerVisibility();
}

} // namespace Nuvo
