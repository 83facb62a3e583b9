#pragma once

#include "engine/canvas/ui_component.h"
#include "ui/graphics/camera_picture.h"

namespace Nuvo {

/// Shows the picture of a camera in the raw image on its node while this component is enabled. By default, the picture
/// has the size that the image has on the screen.
class RenderTexturePortalController : public UIComponent {
public:
    /// Returns the rectangle of the image on the screen. Its size is rounded up to whole pixels.
    virtual Rect GetRenderRect(const RawImage& image) const;

    static void Describe(Fields<RenderTexturePortalController>& fields);

protected:
    void OnEnable() override { UpdateTexture(); }
    void OnDisable() override { picture.Release(portalCamera); }
    void OnRectChanged() override { UpdateTexture(); }
    void OnCanvasChanged() override { UpdateTexture(); }
    void OnParentChanged() override { UpdateTexture(); }

private:
    void UpdateTexture();

    Handle<Camera> portalCamera;
    /// The size of the picture in pixels. A value below 1 stands for the size of the image on the screen.
    int widthOverride = 0;
    int heightOverride = 0;
    CameraPicture picture;
};

} // namespace Nuvo
