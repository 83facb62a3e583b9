#include "engine/window/screenshot.h"

#include "engine/render/picture_file.h"
#include "engine/render/screen.h"
#include "engine/window/painter.h"

namespace Engine {
namespace {

struct SoftwareScreen {
    explicit SoftwareScreen(Vector2Int size)
        : size(size), surface(Own(SDL_CreateRGBSurfaceWithFormat(0, size.x, size.y, 32, SDL_PIXELFORMAT_RGB888))),
          painter(SDL_CreateSoftwareRenderer(surface.get())) {}

    Vector2Int size;
    SdlOwned<SDL_Surface> surface;
    Painter painter;
};

} // namespace

Bitmap Screenshot::Capture() {
    // The renderer is kept for the next screenshot, because preparing its textures takes longer than drawing them.
    static std::optional<SoftwareScreen> screen;
    if (!screen || screen->size != Screen::Size())
        screen.emplace(Screen::Size());
    screen->painter.Paint();
    return screen->painter.ReadPixels();
}

void Screenshot::Save(const std::filesystem::path& path) {
    PictureFile::SavePng(Capture(), path);
}

} // namespace Engine
