#pragma once

#include "engine/render/texture.h"

#include <filesystem>

namespace Engine {

/// The screen as it is now, drawn in software. It needs no window.
class Screenshot {
public:
    static Bitmap Capture();
    /// As a PNG file; throws `IoError`.
    static void Save(const std::filesystem::path& path);
};

} // namespace Engine
