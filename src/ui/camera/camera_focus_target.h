#pragma once

#include "engine/scene/scene_node.h"
#include "runtime/callback.h"

namespace Nuvo {

/// Each is optional.
struct CameraFocusCallbacks {
    Callback<> onWillGainFocus = {};
    Callback<> onDidGainFocus = {};
    Callback<> onWillLoseFocus = {};
    Callback<> onDidLoseFocus = {};
};

/// What a camera should centre on, and how.
class CameraFocusTarget final : public Object, public CameraFocusCallbacks {
public:
    CameraFocusTarget(Vector3 focusPosition, Vector2 screenPosition, float zoomMultiplier, bool animated,
                      CameraFocusCallbacks callbacks = {});
    /// With `isStaticPosition`, where the node is now; otherwise it follows the node.
    CameraFocusTarget(const SceneNode& focusTransform, Vector2 screenPosition, float zoomMultiplier,
                      bool isStaticPosition, bool animated, CameraFocusCallbacks callbacks = {});

    /// In the world. Once a followed node is gone, where it was last seen.
    Vector3 FocusPosition() const;

    bool isStaticPosition = true;
    /// Where the point should appear, in fractions of the screen.
    Vector2 screenPosition;
    float zoomMultiplier;
    bool animated;

private:
    mutable Vector3 focusPosition;
    Handle<const SceneNode> focusTransform;
};

} // namespace Nuvo
