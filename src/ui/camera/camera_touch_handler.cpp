#include "ui/camera/camera_touch_handler.h"

#include "runtime/fields.h"

namespace Nuvo {

void CameraTouchHandler::Describe(Fields<CameraTouchHandler>& fields) {
    fields.Add("onTouch", &CameraTouchHandler::onTouch)
        .Add("onTouchWithContext", &CameraTouchHandler::onTouchWithContext);
}

Handle<CameraTouchHandler> ParentCameraTouchHandler::ParentHandler() {
    if (!parentHandler)
        parentHandler = GetComponentInParent<CameraTouchHandler>();
    return *parentHandler;
}

} // namespace Nuvo
