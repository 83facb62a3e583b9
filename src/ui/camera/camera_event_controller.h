#pragma once

#include "runtime/event.h"

namespace Nuvo {

/// Raises events when a camera moves or when its field of view changes. Parts of the interface that follow an object in
/// the scene listen to these events.
class ICameraEventController {
public:
    virtual ~ICameraEventController() = default;

    virtual Event<>& OnPositionChanged() = 0;
    virtual Event<>& OnFieldOfViewChanged() = 0;
};

} // namespace Nuvo
