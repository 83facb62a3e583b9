#pragma once

#include "engine/render/texture.h"

#include <SDL.h>

#include <memory>

namespace Engine {

// Helpers for the few source files that use SDL directly.

struct SdlDeleter {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
    void operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }
    void operator()(SDL_Renderer* renderer) const { SDL_DestroyRenderer(renderer); }
    void operator()(SDL_Window* window) const { SDL_DestroyWindow(window); }
    void operator()(SDL_RWops* stream) const { SDL_RWclose(stream); }
};

template <class T>
using SdlOwned = std::unique_ptr<T, SdlDeleter>;

/// Takes ownership of an object that SDL has created. If it is null, throws `IoError` with SDL's error message.
template <class T>
SdlOwned<T> Own(T* made) {
    if (!made)
        throw IoError(SDL_GetError());
    return SdlOwned<T>(made);
}

/// Multiplies the red, green and blue of a colour by its alpha.
constexpr Color32 Premultiplied(Color32 color) {
    const auto scale = [&](uint8_t channel) { return static_cast<uint8_t>((channel * color.a + 127) / 255); };
    return {scale(color.r), scale(color.g), scale(color.b), color.a};
}

/// Returns an SDL surface that shares its pixels with the bitmap.
inline SdlOwned<SDL_Surface> SurfaceOf(Bitmap& bitmap) {
    const auto [width, height] = bitmap.size;
    return Own(
        SDL_CreateRGBSurfaceWithFormatFrom(bitmap.pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32));
}

} // namespace Engine
