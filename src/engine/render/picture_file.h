#pragma once

#include "engine/render/sprite.h"

#include <filesystem>

namespace Engine {

/// Loads and saves pictures. The root element of an SVG file can set these properties of its sprite: `data-border` (one
/// number, or "left bottom right top"), `data-pivot` and `data-pixels-per-unit`.
class PictureFile {
public:
    /// Loads a picture file. If it can't be read, logs an error and returns `Sprite::Fallback`.
    static Ref<Sprite> LoadSprite(const std::filesystem::path& path);
    static Ref<Texture> LoadTexture(const std::filesystem::path& path);

    /// Decodes the content of a PNG or JPEG file, such as a downloaded one. Throws `IoError` if the content is neither,
    /// or is damaged.
    static Ref<Texture> Decode(std::string_view bytes);

    /// Saves a picture as a PNG file. Throws `IoError` if it can't be written.
    static void SavePng(Bitmap bitmap, const std::filesystem::path& path);
};

} // namespace Engine
