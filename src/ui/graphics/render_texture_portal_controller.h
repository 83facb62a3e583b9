#pragma once

#include "engine/canvas/ui_component.h"
#include "ui/graphics/camera_picture.h"

namespace Nuvo {

/// While it is enabled, shows a camera's view in the raw image on its node, at the size that has on the screen.
class RenderTexturePortalController : public UIComponent {
public:
    /// In whole pixels.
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
    /// In pixels; below 1, the size on the screen.
    int widthOverride = 0;
    int heightOverride = 0;
    CameraPicture picture;
};

} // namespace Nuvo
