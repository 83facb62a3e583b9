#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Camera;
class RawImage;
class RectTransform;
} // namespace Engine

namespace Nuvo {

class RenderTextureController;

/// Shows a part of the scene in a raw image. It creates a camera for this purpose, and destroys the camera when it is
/// destroyed itself.
class RenderTextureView : public Component {
public:
    /// Sets the layer of the node and all its descendants, even if they are inactive.
    static void SetObjectLayerIncludingChildren(SceneNode& root, int layer);

    static void Describe(Fields<RenderTextureView>& fields);

protected:
    /// If a subclass overrides this or the next function, it must call the function of this class.
    void OnCreate() override;
    void OnDestroy() override;

    /// Adapts the image to the height of `contentRectTransform`. The camera's field of view can grow with the image, so
    /// that a larger image also shows more of the scene. Call this only once for each camera.
    void SetupAspectRatio(RawImage& image, Camera& camera) const;

    Handle<Camera> cameraTemplate;
    Handle<RawImage> cameraRenderTarget;
    /// May be null.
    Handle<RenderTextureController> cameraRenderTextureController;
    Handle<RectTransform> contentRectTransform;
    /// At 0, the field of view never changes. At 1, it grows by the same factor as the image's scale.
    float fieldOfViewGrowth = 0.55f;
    Handle<Camera> renderCamera;
};

} // namespace Nuvo
