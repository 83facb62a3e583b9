#include "engine/window/screenshot.h"

#include "engine/render/picture_file.h"
#include "engine/render/screen.h"
#include "engine/window/painter.h"

namespace Engine {

Bitmap Screenshot::Capture() {
    const SdlOwned<SDL_Surface> surface =
        Own(SDL_CreateRGBSurfaceWithFormat(0, Screen::Width(), Screen::Height(), 32, SDL_PIXELFORMAT_RGB888));
    Painter painter(SDL_CreateSoftwareRenderer(surface.get()));
    painter.Paint();
    return painter.ReadPixels();
}

void Screenshot::Save(const std::filesystem::path& path) {
    PictureFile::SavePng(Capture(), path);
}

} // namespace Engine
