#pragma once

#include "engine/render/texture.h"

namespace Engine {

/// A texture that a camera draws into. It has no pixels in memory, because the drawn picture only exists in the
/// `Painter`.
class RenderTexture final : public Texture {
public:
    explicit RenderTexture(Vector2Int size) : Texture(Bitmap{size, {}}) {}
};

} // namespace Engine
