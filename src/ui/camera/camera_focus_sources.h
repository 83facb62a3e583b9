#pragma once

#include "engine/assets/asset.h"
#include "engine/scene/component.h"
#include "ui/camera/camera_focus_target.h"

namespace Nuvo {

/// How a camera frames a node.
struct CameraFraming {
    Ref<CameraFocusTarget> On(const SceneNode& node, CameraFocusCallbacks callbacks) const;

    static void Describe(Fields<CameraFraming>& fields);

    Vector2 screenPosition{0.5f, 0.5f};
    float zoomMultiplier = 1;
    bool isStaticPosition = true;
    bool animated = true;
};

/// A framing that many places share.
struct CameraFocusTargetSettings : Asset, CameraFraming {};

/// A node with a shared framing, as a field of some component.
struct CameraFocusTargetContainer {
    Ref<CameraFocusTarget> GetCameraFocusTarget(CameraFocusCallbacks callbacks = {}) const {
        return settings->On(*targetTransform, std::move(callbacks));
    }

    static void Describe(Fields<CameraFocusTargetContainer>& fields);

    Ref<CameraFocusTargetSettings> settings;
    Handle<SceneNode> targetTransform;
};

/// A node with a framing of its own, for code to aim the camera at.
class CameraFocusTargetBehaviour final : public Component, public CameraFraming {
public:
    /// Its own node, unless another is given.
    SceneNode& TargetTransform() const { return targetTransform ? *targetTransform : Node(); }

    Ref<CameraFocusTarget> GetCameraFocusTarget(CameraFocusCallbacks callbacks = {}) const {
        return On(TargetTransform(), std::move(callbacks));
    }

    static void Describe(Fields<CameraFocusTargetBehaviour>& fields);

private:
    Handle<SceneNode> targetTransform;
};

} // namespace Nuvo
