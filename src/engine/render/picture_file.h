#pragma once

#include "engine/render/sprite.h"

#include <filesystem>

namespace Engine {

/// SVG and PNG files. The root of an SVG may give its sprite `data-border` (one number, or "left
/// bottom right top"), `data-pivot` and `data-pixels-per-unit`.
class PictureFile {
public:
    /// A file that cannot be read is logged, and gives the fallback.
    static Ref<Sprite> LoadSprite(const std::filesystem::path& path);
    static Ref<Texture> LoadTexture(const std::filesystem::path& path);

    /// The content of a PNG or JPEG file, as from a download. Throws `IoError` when it is neither.
    static Ref<Texture> Decode(std::string_view bytes);

    /// Throws `IoError`.
    static void SavePng(Bitmap bitmap, const std::filesystem::path& path);
};

} // namespace Engine
