#pragma once

#include "engine/scene/component.h"

namespace Engine {
class Camera;
class RawImage;
class RectTransform;
} // namespace Engine

namespace Nuvo {

class RenderTextureController;

/// Shows a piece of the world in a raw image, through a camera that it makes and destroys.
class RenderTextureView : public Component {
public:
    /// Inactive ones too.
    static void SetObjectLayerIncludingChildren(SceneNode& root, int layer);

    static void Describe(Fields<RenderTextureView>& fields);

protected:
    /// An override calls these.
    void OnCreate() override;
    void OnDestroy() override;

    /// Fits the image to the content's height, and widens the camera's view as the image grows.
    void SetupAspectRatio(RawImage& image, Camera& camera) const;

    Handle<Camera> cameraTemplate;
    Handle<RawImage> cameraRenderTarget;
    /// May be null.
    Handle<RenderTextureController> cameraRenderTextureController;
    Handle<RectTransform> contentRectTransform;
    float cameraAspectProgressionMultiplier = 0.55f;
    Handle<Camera> renderCamera;
};

} // namespace Nuvo
