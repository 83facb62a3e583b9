#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/sdl_support.h"

#include <map>

namespace Engine {

/// Draws the present frame with an SDL renderer, on a graphics card or in software, and keeps that
/// renderer's copies of the textures.
class Painter {
public:
    explicit Painter(SDL_Renderer* renderer) : renderer(Own(renderer)) {}

    SDL_Renderer* Renderer() const { return renderer.get(); }

    void Paint();
    /// What was painted, before it is presented.
    Bitmap ReadPixels() const;
    /// For when the device has lost them.
    void ForgetTextures() { copies.clear(); }

private:
    struct Copy {
        /// Also keeps the key's identity from being used again.
        Handle<Texture> original;
        SdlOwned<SDL_Texture> texture;
        uint32_t version = 0;
        int64_t lastPainting = 0;
    };

    void Paint(const DrawList& list);
    SDL_Texture* CopyFor(const DrawBatch::State& state);
    void Upload(Copy& copy, const DrawBatch::State& state) const;
    SdlOwned<SDL_Texture> Create(Vector2Int size, SDL_TextureAccess access) const;

    SdlOwned<SDL_Renderer> renderer;
    std::map<std::tuple<const void*, float, bool>, Copy> copies;
    int64_t paintingCount = 0;
};

} // namespace Engine
