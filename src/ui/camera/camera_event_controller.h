#pragma once

#include "runtime/event.h"

namespace Nuvo {

/// A camera controller that says when its view has changed, for whatever must follow it on the screen.
class ICameraEventController {
public:
    virtual ~ICameraEventController() = default;

    virtual Event<>& OnPositionChanged() = 0;
    virtual Event<>& OnFieldOfViewChanged() = 0;
};

} // namespace Nuvo
