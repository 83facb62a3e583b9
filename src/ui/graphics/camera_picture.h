#pragma once

#include "engine/render/render_texture.h"

namespace Engine {
class Camera;
class RawImage;
} // namespace Engine

namespace Nuvo {

/// The texture through which a raw image shows what a camera sees. The camera may be null.
class CameraPicture {
public:
    const Ref<RenderTexture>& GetTexture() const { return texture; }

    /// Makes a new texture unless it has one of that size. A side below 1 releases it.
    void Acquire(Vector2Int size, const Handle<Camera>& camera, RawImage& image);
    /// The camera draws to the screen again.
    void Release(const Handle<Camera>& camera);

private:
    Ref<RenderTexture> texture;
};

} // namespace Nuvo
