/*
 * Keeps one texture shared by a camera and a raw image, and replaces it when the size changes.
 */
#include "ui/graphics/camera_picture.h"

#include "engine/camera/camera.h"
#include "engine/canvas/raw_image.h"

namespace Nuvo {

void CameraPicture::Acquire(Vector2Int size, const Handle<Camera>& camera, RawImage& image) {
    if (size.x < 1 || size.y < 1)
        return Release(camera);
    // At an unchanged size, neither the camera nor the image is set again.
    if (texture && texture->Size() == size)
        return;
    texture = New<RenderTexture>(size);
    image.SetTexture(texture);
    if (camera)
        camera->SetTargetTexture(texture);
}

void CameraPicture::Release(const Handle<Camera>& camera) {
    if (camera)
        camera->SetTargetTexture(nullptr);
    texture = nullptr;
}

} // namespace Nuvo
