#pragma once

#include "engine/scene/scene_node.h"
#include "runtime/callback.h"

namespace Nuvo {

/// Callbacks that run before and after a camera focuses on a target, and before and after it releases the target. Each
/// of them may be unset.
struct CameraFocusCallbacks {
    Callback<> onWillGainFocus = {};
    Callback<> onDidGainFocus = {};
    Callback<> onWillLoseFocus = {};
    Callback<> onDidLoseFocus = {};
};

/// A point on which a camera can focus, and how it does so.
class CameraFocusTarget final : public Object, public CameraFocusCallbacks {
public:
    CameraFocusTarget(Vector3 focusPosition, Vector2 screenPosition, float zoomMultiplier, bool animated,
                      CameraFocusCallbacks callbacks = {});
    /// Creates a target at the position of a node. If `isStaticPosition` is false, the target follows the node.
    CameraFocusTarget(const SceneNode& focusTransform, Vector2 screenPosition, float zoomMultiplier,
                      bool isStaticPosition, bool animated, CameraFocusCallbacks callbacks = {});

    /// The position of the target in the world. If a followed node has been destroyed, this is its last known position.
    Vector3 FocusPosition() const;

    bool isStaticPosition = true;
    /// The place on the screen where the target should appear, in fractions of the screen's size.
    Vector2 screenPosition;
    float zoomMultiplier;
    bool animated;

private:
    mutable Vector3 focusPosition;
    Handle<const SceneNode> focusTransform;
};

} // namespace Nuvo
