#pragma once

#include "engine/render/render_texture.h"

namespace Engine {
class Camera;
class RawImage;
} // namespace Engine

namespace Nuvo {

/// A texture into which a camera draws, and which a raw image shows. The camera may be null.
class CameraPicture {
public:
    const Ref<RenderTexture>& GetTexture() const { return texture; }

    /// Creates a new texture, unless the current one already has this size. If the width or height is below 1, releases
    /// the texture instead.
    void Acquire(Vector2Int size, const Handle<Camera>& camera, RawImage& image);
    /// Releases the texture, and lets the camera draw to the screen again.
    void Release(const Handle<Camera>& camera);

private:
    Ref<RenderTexture> texture;
};

} // namespace Nuvo
