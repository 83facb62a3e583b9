/*
 * Ties a fixed-size picture to a camera that can be set in the fields or replaced through `Setup`.
 */
#include "ui/graphics/render_texture_controller.h"

#include "engine/camera/camera.h"
#include "engine/canvas/raw_image.h"
#include "runtime/fields.h"

namespace Nuvo {

void RenderTextureController::Setup(Handle<Camera> camera) {
    renderTextureCamera = std::move(camera);
    AcquireRenderTexture();
    // `Acquire` returns early if the texture already has the right size, and then doesn't reach
    // the new camera. So the camera, which must not be null, is connected here.
    renderTextureCamera->SetTargetTexture(picture.GetTexture());
}

void RenderTextureController::AcquireRenderTexture() {
    if (rawImage)
        picture.Acquire({width, height}, renderTextureCamera, *rawImage);
}

void RenderTextureController::Describe(Fields<RenderTextureController>& fields) {
    fields.Add("camera", &RenderTextureController::renderTextureCamera)
        .Add("image", &RenderTextureController::rawImage)
        .Add("width", &RenderTextureController::width)
        .Add("height", &RenderTextureController::height);
}

} // namespace Nuvo
