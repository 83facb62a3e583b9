/*
 * Connects a UI component to its native control by sending messages through
 * `NativeEditController`. `OnStart` registers first, because the receiver id from `Register`
 * addresses each later message; only then can the control be created and its rectangle sent.
 * Afterwards, changes to the view stack, the node's active state and the canvas groups are turned
 * into cached flags, which are passed on once the control exists. The rectangle takes a separate
 * path: a routine waits until the layout has given it a size, and the end of a present transition
 * sends it again.
 */
#include "ui/text/abstract_native_component.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/render/screen.h"
#include "foundation/logging/logging.h"
#include "runtime/fields.h"
#include "ui/text/native_edit_controller.h"
#include "ui/views/view_manager.h"

namespace Nuvo {

void AbstractNativeComponent::OnStart() {
    if (!Register())
        return;
    if (NativeEditController::Instance().CreatesControls())
        CreateNative();
    StartRoutine(SendRectWhenReady());
}

bool AbstractNativeComponent::Register() {
    NativeEditController* controller = NativeEditController::TryInstance();
    if (!parentViewController)
        parentViewController = GetComponentInParent<ViewController>();
    // Without a controller or a view, nothing has been observed yet and `receiverId` stays empty,
    // so `OnStart` stops and `OnDestroy` has nothing to remove. If both are missing, the warning
    // names only the handler.
    if (!controller || !parentViewController) {
        Logging::LogWarning(controller ? "{0}: No parentViewController exists" : "{0}: No handler exists when started",
                            Logging::GetLogPrefix(this));
        return false;
    }
    receiverId = controller->Register(this);
    if (ViewManager* views = ViewManager::TryInstance())
        views->topLayers.Observe({this, &AbstractNativeComponent::OnUIStackChanged});
    parentViewController->AddDidTransitionEventListener(
        {this, &AbstractNativeComponent::OnParentViewControllerDidTransition});
    // Checks now whether the view is on top. The transition that presents the view may have ended before the listener
    // was added, and the listener then won't run.
    OnUIStackChanged();
    return true;
}

void AbstractNativeComponent::OnEnable() {
    UpdateNativeVisibility();
    OnCanvasGroupChanged();
    // Before registration, `SendPluginMessage` would drop the rectangle, yet `SendRect` would mark
    // it as sent. `OnStart` starts the routine itself in that case.
    if (receiverId)
        StartRoutine(SendRectWhenReady());
}

void AbstractNativeComponent::OnDestroy() {
    NativeEditController* controller = NativeEditController::TryInstance();
    if (!controller)
        return Logging::LogWarning("{0}: No handler exists when destroyed", Logging::GetLogPrefix(this));
    if (receiverId)
        controller->RemoveReceiver(*receiverId);
}

void AbstractNativeComponent::OnParentViewControllerDidTransition(TransitionType type) {
    OnUIStackChanged();
    // Sends the rectangle even if this has been done before, so that it replaces one measured
    // before the transition ended.
    if (type == TransitionType::Present && IsRectReady())
        SendRect();
}

void AbstractNativeComponent::OnUIStackChanged() {
    const ViewManager* views = ViewManager::TryInstance();
    // Without a view manager, the component counts as covered, and its native control stays
    // hidden.
    topInHierarchy = views && parentViewController &&
                     views->IsViewOnTop(parentViewController->viewHash, /*careAboutVisibility=*/true);
    UpdateNativeVisibility();
}

void AbstractNativeComponent::OnCanvasGroupChanged() {
    const bool couldInteract = groupsAllowInteraction;
    groupsAllowInteraction = CanvasGroup::AllowsInteraction(Node());
    if (groupsAllowInteraction != couldInteract)
        UpdateNativeInteractability();
}

void AbstractNativeComponent::UpdateNativeVisibility() {
    nativeVisible = Node().IsActiveInHierarchy() && topInHierarchy;
    if (nativeCreated)
        SendPluginMessage({{"instruction", "SetVisible"}, {"visible", nativeVisible}});
}

void AbstractNativeComponent::UpdateNativeInteractability() {
    if (nativeCreated)
        SendPluginMessage(
            {{"instruction", "SetInteractable"}, {"interactable", interactable && groupsAllowInteraction}});
}

Value AbstractNativeComponent::SendPluginMessage(const DictionaryRef& message) const {
    NativeEditController* controller = NativeEditController::TryInstance();
    if (!controller)
        Logging::LogWarning("{0}: No handler exists when sending message: {1}", Logging::GetLogPrefix(this),
                            Json::Write(message));
    // Without a receiver id, the message is dropped without a warning and the result is null.
    return controller && receiverId ? controller->UpdateNativeEdit(*receiverId, message) : Value();
}

void AbstractNativeComponent::SendCreation(const DictionaryRef& message) {
    message.Set("animateWithKeyboard", animateWithKeyboard);
    AddRect(message);
    SendPluginMessage(message);
    // Must be set before the two updates, which send nothing while it is false.
    // `nativeRectInitialized` stays unchanged, so `SendRectWhenReady` still sends the rectangle if
    // the layout had no size at creation.
    nativeCreated = true;
    UpdateNativeVisibility();
    UpdateNativeInteractability();
}

void AbstractNativeComponent::SendRect() {
    const DictionaryRef message{{"instruction", "SetRect"}};
    AddRect(message);
    SendPluginMessage(message);
    nativeRectInitialized = true;
}

Routine AbstractNativeComponent::SendRectWhenReady() {
    co_await Until([this] { return nativeRectInitialized || !nativeRect || IsRectReady(); });
    // Checks again, because the wait also ends when there is no rectangle or when a present
    // transition has already sent it.
    if (!nativeRectInitialized && nativeRect)
        SendRect();
}

bool AbstractNativeComponent::IsRectReady() const {
    return nativeRect && nativeRect->Width() > 0 && nativeRect->Height() > 0;
}

/// Adds the rectangle of the native control to a message. It is measured from the top left corner of the screen, in
/// fractions of the size of the camera's picture, which usually fills the screen.
void AbstractNativeComponent::AddRect(const DictionaryRef& message) const {
    // An overlay canvas has no camera, and its world coordinates are pixels of the screen.
    const Handle<Camera> camera = RootCanvas().ViewingCamera();
    // Corner 1 is the top left one and corner 3 the bottom right one.
    const std::array<Vector3, 4> corners = nativeRect->WorldCorners();
    const Vector2 topLeft = RectTransform::WorldToScreenPoint(corners[1], camera);
    const Vector2 bottomRight = RectTransform::WorldToScreenPoint(corners[3], camera);
    const Handle<Camera> pictureCamera = camera ? camera : Camera::Main();
    const Vector2 pictureSize = pictureCamera ? pictureCamera->PixelRect().Size() : Screen::Size().ToFloat();

    // Points on the screen are measured from its bottom, even if the camera's picture covers only a part of it.
    message.Set("x", topLeft.x / pictureSize.x);
    // Flips the axis, as the message counts downwards from the top. With a screen height of 1200,
    // a picture height of 1000, and edges at 1000 and 700, `y` is (1200 - 1000) / 1000 = 0.2 and
    // `height` is 0.3.
    message.Set("y", (Screen::Height() - topLeft.y) / pictureSize.y);
    message.Set("width", (bottomRight.x - topLeft.x) / pictureSize.x);
    message.Set("height", (topLeft.y - bottomRight.y) / pictureSize.y);
}

// Needs `parentViewController`, so a rectangle can be measured only after `Register` has
// succeeded.
Canvas& AbstractNativeComponent::RootCanvas() const {
    return parentViewController->RootCanvas();
}

void AbstractNativeComponent::Describe(Fields<AbstractNativeComponent>& fields) {
    fields.Add("parentViewController", &AbstractNativeComponent::parentViewController)
        .Add("animateWithKeyboard", &AbstractNativeComponent::animateWithKeyboard);
}

} // namespace Nuvo
