#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/namespaces.h"
#include "runtime/ref.h"

namespace Engine {
class Camera;
}

namespace Pellory {

/// A camera that the scenes' cameras stack. A higher priority is drawn later.
struct OverlayCameraConfig {
    Handle<Camera> overlayCamera;
    int priority = 0;

    static void Describe(Fields<OverlayCameraConfig>& fields);
};

} // namespace Pellory
