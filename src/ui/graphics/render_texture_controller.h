#pragma once

#include "engine/canvas/ui_component.h"
#include "ui/graphics/camera_picture.h"

namespace Nuvo {

/// While it is enabled, shows a camera's view in a raw image, at a fixed size in pixels.
class RenderTextureController : public UIComponent {
public:
    /// Changes the camera.
    virtual void Setup(Handle<Camera> camera);
    void AcquireRenderTexture();
    void ReleaseRenderTexture() { picture.Release(renderTextureCamera); }

    static void Describe(Fields<RenderTextureController>& fields);

protected:
    void OnEnable() override { AcquireRenderTexture(); }
    void OnDisable() override { ReleaseRenderTexture(); }

private:
    Handle<Camera> renderTextureCamera;
    Handle<RawImage> rawImage;
    int width = 0;
    int height = 0;
    CameraPicture picture;
};

} // namespace Nuvo
