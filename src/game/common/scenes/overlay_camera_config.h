#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/namespaces.h"
#include "runtime/ref.h"

namespace Engine {
class Camera;
}

namespace Pellory {

/// A camera that draws on top of the current scene's camera. Overlay cameras with a higher priority draw later.
struct OverlayCameraConfig {
    Handle<Camera> overlayCamera;
    int priority = 0;

    static void Describe(Fields<OverlayCameraConfig>& fields);
};

} // namespace Pellory
