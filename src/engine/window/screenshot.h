#pragma once

#include "engine/render/texture.h"

#include <filesystem>

namespace Engine {

/// Draws the current screen in software. This works without a window.
class Screenshot {
public:
    static Bitmap Capture();
    /// Saves the picture as a PNG file. Throws `IoError` if this fails.
    static void Save(const std::filesystem::path& path);
};

} // namespace Engine
