/*
 * Keeps the size of a camera's picture in step with its image. Enabling the component and changes
 * of rectangle, canvas or parent all lead to `UpdateTexture`, which measures the image and lets
 * `CameraPicture` decide whether a new texture is needed.
 */
#include "ui/graphics/render_texture_portal_controller.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/raw_image.h"
#include "foundation/ui/geometry_extension.h"
#include "foundation/ui/rect_transform_extension.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {

Rect RenderTexturePortalController::GetRenderRect(const RawImage& image) const {
    const Handle<Canvas> canvas = GetCanvas();
    if (!canvas)
        return image.LocalRect();
    return RectExtension::CeilSize(
        RectTransformExtension::GetScreenRect(image.GetRectTransform(), canvas->RootCanvas(), image.Node().Parent()));
}

void RenderTexturePortalController::UpdateTexture() {
    const Handle<RawImage> image = GetComponent<RawImage>();
    // Layout changes can also arrive while the component is disabled. Without this check, they
    // would bring back the texture that `OnDisable` released.
    if (!image || !IsActiveAndEnabled())
        return;
    const Rect rect = GetRenderRect(*image);
    // Each side is chosen on its own: with overrides 256 and 0 and a rectangle of 301 by 121, the
    // picture is 256 by 121.
    const auto sideLength = [](int fixedLength, float lengthOnScreen) {
        return fixedLength >= 1 ? fixedLength : SaturatingCast<int>(lengthOnScreen);
    };
    picture.Acquire({sideLength(widthOverride, rect.width), sideLength(heightOverride, rect.height)}, portalCamera,
                    *image);
}

void RenderTexturePortalController::Describe(Fields<RenderTexturePortalController>& fields) {
    fields.Add("camera", &RenderTexturePortalController::portalCamera)
        .Add("width", &RenderTexturePortalController::widthOverride)
        .Add("height", &RenderTexturePortalController::heightOverride);
}

} // namespace Nuvo
