/*
 * Finds the handler for forwarded taps among a node's ancestors, and turns pointer drags into
 * camera pans.
 */
#include "ui/camera/camera_touch_handler.h"

#include "runtime/fields.h"
#include "ui/camera/base_camera_controller.h"

namespace Nuvo {

void CameraTouchHandler::Describe(Fields<CameraTouchHandler>& fields) {
    fields.Add("onTouch", &CameraTouchHandler::onTouch)
        .Add("onTouchWithContext", &CameraTouchHandler::onTouchWithContext);
}

Handle<CameraTouchHandler> ParentCameraTouchHandler::ParentHandler() {
    // The optional is empty only before the first search. A null result is stored too, so a
    // handler that is added later isn't found.
    if (!parentHandler)
        parentHandler = GetComponentInParent<CameraTouchHandler>();
    return *parentHandler;
}

void CameraDragHandler::OnBeginDrag(const PointerEvent& event) {
    camera->Pan(event.position, event.position); // Stops a camera that is still gliding.
}

void CameraDragHandler::OnDrag(const PointerEvent& event) {
    // With x at 110 and a delta of 10, the camera pans from 100 to 110.
    camera->Pan(event.position - event.delta, event.position);
}

void CameraDragHandler::OnEndDrag(const PointerEvent& event) {
    camera->OnPanEnd(event.position);
}

void CameraDragHandler::Describe(Fields<CameraDragHandler>& fields) {
    fields.Add("camera", &CameraDragHandler::camera);
}

} // namespace Nuvo
