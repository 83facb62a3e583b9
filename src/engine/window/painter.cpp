#include "engine/window/painter.h"

#include "engine/render/composer.h"
#include "engine/render/render_texture.h"
#include "engine/render/screen.h"
#include "runtime/numeric.h"

namespace Engine {
namespace {

constexpr int paintingsToKeepUnused = 300;

void TurnGray(Bitmap& bitmap) {
    for (Color32& pixel : bitmap.pixels)
        pixel.r = pixel.g = pixel.b = SaturatingCast<uint8_t>(pixel.ToColor().Grayscale() * 255);
}

} // namespace

void Painter::Paint() {
    ++paintingCount;
    for (const DrawList& list : Composer::Compose())
        Paint(list);
    std::erase_if(copies, [this](const auto& entry) {
        return !entry.second.original || paintingCount - entry.second.lastPainting > paintingsToKeepUnused;
    });
}

void Painter::Paint(const DrawList& list) {
    SDL_SetRenderTarget(Renderer(), list.Target() ? CopyFor({.texture = list.Target()}) : nullptr);
    SDL_RenderSetClipRect(Renderer(), nullptr);
    SDL_SetRenderDrawColor(Renderer(), 0, 0, 0, list.Target() ? 0 : 255);
    SDL_RenderClear(Renderer());
    SDL_SetRenderDrawBlendMode(Renderer(), SDL_BLENDMODE_BLEND);
    for (const DrawBatch& batch : list.Batches()) {
        const Rect& area = batch.state.scissor;
        const SDL_Rect scissor{RoundToInt(area.x), RoundToInt(area.y), RoundToInt(area.width), RoundToInt(area.height)};
        // To SDL an empty scissor means none.
        if (SDL_RectEmpty(&scissor))
            continue;
        SDL_RenderSetClipRect(Renderer(), &scissor);
        const DrawVertex& first = list.Vertices()[batch.firstVertex];
        constexpr int stride = sizeof(DrawVertex);
        SDL_RenderGeometryRaw(Renderer(), batch.state.texture ? CopyFor(batch.state) : nullptr, &first.position.x,
                              stride, reinterpret_cast<const SDL_Color*>(&first.color), stride, &first.uv.x, stride,
                              static_cast<int>(batch.vertexCount), nullptr, 0, 0);
    }
}

Bitmap Painter::ReadPixels() const {
    const auto [width, height] = Screen::Size();
    Bitmap bitmap{Screen::Size(), std::vector<Color32>(static_cast<size_t>(width) * height)};
    const SDL_Rect area{0, 0, width, height};
    if (SDL_RenderReadPixels(Renderer(), &area, SDL_PIXELFORMAT_RGBA32, bitmap.pixels.data(), width * 4) != 0)
        throw IoError(SDL_GetError());
    return bitmap;
}

SDL_Texture* Painter::CopyFor(const DrawBatch::State& state) {
    const bool isTarget = state.texture.Is<RenderTexture>();
    Copy& copy = copies[{state.texture.Identity(), state.textureScale, state.isGray && !isTarget}];
    if (isTarget && !copy.texture)
        copy.texture = Create(state.texture->Size(), SDL_TEXTUREACCESS_TARGET);
    else if (!copy.texture || copy.version != state.texture->Version())
        Upload(copy, state);
    copy.original = state.texture;
    copy.version = state.texture->Version();
    copy.lastPainting = paintingCount;
    return copy.texture.get();
}

void Painter::Upload(Copy& copy, const DrawBatch::State& state) const {
    Bitmap bitmap = state.texture->Rasterise(state.textureScale);
    if (state.isGray)
        TurnGray(bitmap);
    if (!copy.texture)
        copy.texture = Create(bitmap.size, SDL_TEXTUREACCESS_STATIC);
    SDL_UpdateTexture(copy.texture.get(), nullptr, bitmap.pixels.data(), bitmap.size.x * 4);
}

SdlOwned<SDL_Texture> Painter::Create(Vector2Int size, SDL_TextureAccess access) const {
    SdlOwned<SDL_Texture> texture = Own(SDL_CreateTexture(Renderer(), SDL_PIXELFORMAT_RGBA32, access, size.x, size.y));
    SDL_SetTextureBlendMode(texture.get(), SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
    return texture;
}

} // namespace Engine
