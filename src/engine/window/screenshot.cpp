#include "engine/window/screenshot.h"

#include "engine/render/picture_file.h"
#include "engine/render/screen.h"
#include "engine/window/painter.h"

namespace Engine {
namespace {

struct Easel {
    explicit Easel(Vector2Int size)
        : size(size), surface(Own(SDL_CreateRGBSurfaceWithFormat(0, size.x, size.y, 32, SDL_PIXELFORMAT_RGB888))),
          painter(SDL_CreateSoftwareRenderer(surface.get())) {}

    Vector2Int size;
    SdlOwned<SDL_Surface> surface;
    Painter painter;
};

} // namespace

Bitmap Screenshot::Capture() {
    // The renderer is kept for the next screenshot, because preparing its textures takes longer than drawing them.
    static std::optional<Easel> easel;
    if (!easel || easel->size != Screen::Size())
        easel.emplace(Screen::Size());
    easel->painter.Paint();
    return easel->painter.ReadPixels();
}

void Screenshot::Save(const std::filesystem::path& path) {
    PictureFile::SavePng(Capture(), path);
}

} // namespace Engine
