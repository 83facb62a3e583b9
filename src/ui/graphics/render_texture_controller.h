#pragma once

#include "engine/canvas/ui_component.h"
#include "ui/graphics/camera_picture.h"

namespace Nuvo {

/// Shows the picture of a camera in a raw image while this component is enabled. The picture has a fixed size in
/// pixels.
class RenderTextureController : public UIComponent {
public:
    /// Shows the picture of another camera from now on.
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
