#pragma once

#include "engine/assets/asset.h"
#include "engine/scene/component.h"
#include "ui/camera/camera_focus_target.h"

namespace Nuvo {

/// How a camera focuses on a node.
struct CameraFraming {
    Ref<CameraFocusTarget> On(const SceneNode& node, CameraFocusCallbacks callbacks) const;

    static void Describe(Fields<CameraFraming>& fields);

    Vector2 screenPosition{0.5f, 0.5f};
    float zoomMultiplier = 1;
    bool isStaticPosition = true;
    bool animated = true;
};

/// A `CameraFraming` as an asset, so that several places can share it.
struct CameraFocusTargetSettings : Asset, CameraFraming {};

/// A node, and the shared settings for focusing on it. Components use this struct as a field.
struct CameraFocusTargetContainer {
    Ref<CameraFocusTarget> GetCameraFocusTarget(CameraFocusCallbacks callbacks = {}) const {
        return settings->On(*targetTransform, std::move(callbacks));
    }

    static void Describe(Fields<CameraFocusTargetContainer>& fields);

    Ref<CameraFocusTargetSettings> settings;
    Handle<SceneNode> targetTransform;
};

/// Contains the settings for focusing the camera on a node. To focus on it, pass the result of `GetCameraFocusTarget`
/// to the camera.
class CameraFocusTargetBehaviour final : public Component, public CameraFraming {
public:
    /// The node that `targetTransform` names, or else this component's own node.
    SceneNode& TargetTransform() const { return targetTransform ? *targetTransform : Node(); }

    Ref<CameraFocusTarget> GetCameraFocusTarget(CameraFocusCallbacks callbacks = {}) const {
        return On(TargetTransform(), std::move(callbacks));
    }

    static void Describe(Fields<CameraFocusTargetBehaviour>& fields);

private:
    Handle<SceneNode> targetTransform;
};

} // namespace Nuvo
