#pragma once

#include "engine/render/texture.h"

namespace Engine {

/// A texture that a camera draws into. Its pixels exist only where the drawing is done.
class RenderTexture final : public Texture {
public:
    explicit RenderTexture(Vector2Int size) : Texture(Bitmap{size, {}}) {}
};

} // namespace Engine
