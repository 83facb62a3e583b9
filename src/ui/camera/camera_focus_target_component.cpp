/*
 * Builds a focus target at the tapped point or at a node, and connects its four callbacks to this
 * component's scene events. The camera and `releaseFocus` are passed on to each event, so its
 * listeners can end the focus themselves.
 */
#include "ui/camera/camera_focus_target_component.h"

#include "engine/camera/camera.h"
#include "runtime/fields.h"

namespace Nuvo {

Ref<CameraFocusTarget> CameraFocusTargetComponent::GetFocusTarget(Handle<Camera> focusCamera, Callback<> releaseFocus,
                                                                  bool animated, Vector3 tappedPoint) {
    // `event` is a member of this component. The callback can refer to it, because it does nothing once the component
    // is destroyed.
    const auto callbackFor = [&](const FocusEvent& event) -> Callback<> {
        // `focusCamera` and `releaseFocus` are copied, because these parameters no longer exist
        // when the callback runs later.
        return {this, [=, &event] { event.Invoke(focusCamera, releaseFocus); }};
    };
    // The order must match the fields of `CameraFocusCallbacks`. All four have the same type, so
    // the compiler wouldn't notice a swap.
    const CameraFocusCallbacks callbacks{callbackFor(OnWillGainFocus), callbackFor(OnDidGainFocus),
                                         callbackFor(OnWillLoseFocus), callbackFor(OnDidLoseFocus)};
    // A tapped point doesn't move, so `targetTransform` and `isStaticPosition` have no effect
    // here.
    if (focusOnPoint)
        return New<CameraFocusTarget>(tappedPoint, screenPosition, zoomMultiplier, animated, callbacks);
    return New<CameraFocusTarget>(targetTransform ? *targetTransform : Node(), screenPosition, zoomMultiplier,
                                  isStaticPosition, animated, callbacks);
}

void CameraFocusTargetComponent::Describe(Fields<CameraFocusTargetComponent>& fields) {
    // `animated` isn't among the fields, because the caller of `GetFocusTarget` chooses it.
    fields.Add("screenPosition", &CameraFocusTargetComponent::screenPosition)
        .Add("zoomMultiplier", &CameraFocusTargetComponent::zoomMultiplier)
        .Add("targetTransform", &CameraFocusTargetComponent::targetTransform)
        .Add("isStaticPosition", &CameraFocusTargetComponent::isStaticPosition)
        .Add("focusOnPoint", &CameraFocusTargetComponent::focusOnPoint)
        .Add("onWillGainFocus", &CameraFocusTargetComponent::OnWillGainFocus)
        .Add("onDidGainFocus", &CameraFocusTargetComponent::OnDidGainFocus)
        .Add("onWillLoseFocus", &CameraFocusTargetComponent::OnWillLoseFocus)
        .Add("onDidLoseFocus", &CameraFocusTargetComponent::OnDidLoseFocus);
}

} // namespace Nuvo
