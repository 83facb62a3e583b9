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

using Triangles = std::span<const DrawVertex>;

bool IsSoftware(SDL_Renderer* renderer) {
    SDL_RendererInfo info;
    return SDL_GetRendererInfo(renderer, &info) == 0 && (info.flags & SDL_RENDERER_SOFTWARE) != 0;
}

void DrawTriangles(SDL_Renderer* renderer, SDL_Texture* texture, Triangles triangles) {
    constexpr int stride = sizeof(DrawVertex);
    const DrawVertex& first = triangles.front();
    SDL_RenderGeometryRaw(renderer, texture, &first.position.x, stride,
                          reinterpret_cast<const SDL_Color*>(&first.color), stride, &first.uv.x, stride,
                          static_cast<int>(triangles.size()), nullptr, 0, 0);
}

/// Whether it begins with a quad of one colour that is neither turned nor mirrored.
bool BeginsWithUprightQuad(Triangles v) {
    const auto isUpright = [&](Vector2 DrawVertex::* member) {
        const Vector2 bottomLeft = v[0].*member;
        const Vector2 topRight = v[2].*member;
        return v[1].*member == Vector2{bottomLeft.x, topRight.y} && v[4].*member == Vector2{topRight.x, bottomLeft.y} &&
               v[3].*member == topRight && v[5].*member == bottomLeft && bottomLeft.x <= topRight.x &&
               topRight.y <= bottomLeft.y;
    };
    return v.size() >= 6 && isUpright(&DrawVertex::position) && isUpright(&DrawVertex::uv) &&
           std::ranges::count(v.first(6), v[0].color, &DrawVertex::color) == 6;
}

SDL_Rect PixelsBetween(Vector2 min, Vector2 max) {
    const int x = RoundToInt(min.x);
    const int y = RoundToInt(min.y);
    return {x, y, RoundToInt(max.x) - x, RoundToInt(max.y) - y};
}

/// SDL clips the source along with the target, which can round a single stretched texel away to nothing.
SDL_Rect TrimStretched(SDL_Renderer* renderer, const SDL_Rect& target, const SDL_Rect& source) {
    SDL_Rect clip;
    SDL_Rect shown;
    SDL_RenderGetClipRect(renderer, &clip);
    if (!SDL_IntersectRect(&target, &clip, &shown))
        return {};
    const SDL_Rect& across = source.w == 1 ? shown : target;
    const SDL_Rect& down = source.h == 1 ? shown : target;
    return {across.x, down.y, across.w, down.h};
}

void CopyQuad(SDL_Renderer* renderer, SDL_Texture* texture, const DrawVertex& topLeft, const DrawVertex& bottomRight) {
    Vector2Int size;
    SDL_QueryTexture(texture, nullptr, nullptr, &size.x, &size.y);
    SDL_Rect source = PixelsBetween(topLeft.uv.Scaled(size.ToFloat()), bottomRight.uv.Scaled(size.ToFloat()));
    source = {std::min(source.x, size.x - 1), std::min(source.y, size.y - 1), std::max(source.w, 1),
              std::max(source.h, 1)};
    const SDL_Rect target = TrimStretched(renderer, PixelsBetween(topLeft.position, bottomRight.position), source);
    if (SDL_RectEmpty(&target))
        return;
    SDL_SetTextureColorMod(texture, topLeft.color.r, topLeft.color.g, topLeft.color.b);
    SDL_SetTextureAlphaMod(texture, topLeft.color.a);
    SDL_RenderCopy(renderer, texture, &source, &target);
}

/// Whether it begins with a picture of one colour that is turned or mirrored, but not bent.
bool BeginsWithTurnedPicture(Triangles v) {
    if (v.size() < 6 || std::ranges::count(v.first(6), v[0].color, &DrawVertex::color) != 6)
        return false;
    const Vector2 across = v[2].position - v[1].position;
    const Vector2 down = v[0].position - v[1].position;
    const float slack = 0.01f * across.Magnitude() * down.Magnitude();
    return v[3].position == v[2].position && v[5].position == v[0].position &&
           Vector2::Distance(v[4].position, v[0].position + across) < 0.1f && std::abs(across.Dot(down)) <= slack &&
           v[1].uv == Vector2{v[0].uv.x, v[2].uv.y} && v[4].uv == Vector2{v[2].uv.x, v[0].uv.y};
}

void CopyTurned(SDL_Renderer* renderer, SDL_Texture* texture, Triangles v) {
    Vector2Int size;
    SDL_QueryTexture(texture, nullptr, nullptr, &size.x, &size.y);
    const SDL_Rect source = PixelsBetween(v[1].uv.Scaled(size.ToFloat()), v[4].uv.Scaled(size.ToFloat()));
    const Vector2 across = v[2].position - v[1].position;
    const Vector2 down = v[0].position - v[1].position;
    const Vector2 extent{across.Magnitude(), down.Magnitude()};
    const Vector2 corner = (v[0].position + v[2].position - extent) / 2;
    const SDL_FRect target{corner.x, corner.y, extent.x, extent.y};
    const bool isMirrored = across.x * down.y < across.y * down.x;
    const float angle = std::atan2(across.y, across.x) * radiansToDegrees + (isMirrored ? 180 : 0);
    SDL_SetTextureColorMod(texture, v[0].color.r, v[0].color.g, v[0].color.b);
    SDL_SetTextureAlphaMod(texture, v[0].color.a);
    SDL_RenderCopyExF(renderer, texture, &source, &target, angle, nullptr,
                      isMirrored ? SDL_FLIP_HORIZONTAL : SDL_FLIP_NONE);
}

/// SDL's software triangles are a texel off and unfiltered, which ruins texts and edges; its rectangles are not.
void DrawInSoftware(SDL_Renderer* renderer, SDL_Texture* texture, Triangles triangles) {
    while (!triangles.empty()) {
        const bool isUpright = BeginsWithUprightQuad(triangles);
        const bool isQuad = isUpright || BeginsWithTurnedPicture(triangles);
        if (isUpright)
            CopyQuad(renderer, texture, triangles[1], triangles[4]);
        else if (isQuad)
            CopyTurned(renderer, texture, triangles);
        else
            DrawTriangles(renderer, texture, triangles.first(3));
        triangles = triangles.subspan(isQuad ? 6 : 3);
    }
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
    const Color32 backdrop = Color32::From(list.Backdrop());
    SDL_SetRenderDrawColor(Renderer(), backdrop.r, backdrop.g, backdrop.b, list.Target() ? 0 : 255);
    SDL_RenderClear(Renderer());
    SDL_SetRenderDrawBlendMode(Renderer(), SDL_BLENDMODE_BLEND);
    for (const DrawBatch& batch : list.Batches()) {
        const SDL_Rect scissor = PixelsBetween(batch.state.scissor.Min(), batch.state.scissor.Max());
        // To SDL an empty scissor means none.
        if (SDL_RectEmpty(&scissor))
            continue;
        SDL_RenderSetClipRect(Renderer(), &scissor);
        SDL_Texture* texture = batch.state.texture ? CopyFor(batch.state) : nullptr;
        const Triangles triangles = std::span(list.Vertices()).subspan(batch.firstVertex, batch.vertexCount);
        if (texture && IsSoftware(Renderer()))
            DrawInSoftware(Renderer(), texture, triangles);
        else
            DrawTriangles(Renderer(), texture, triangles);
    }
}

Bitmap Painter::ReadPixels() const {
    const auto [width, height] = Screen::Size();
    Bitmap bitmap{Screen::Size(), std::vector<Color32>(static_cast<size_t>(width) * height)};
    SDL_Rect area;
    SDL_RenderGetViewport(Renderer(), &area);
    area = {area.x, area.y, width, height};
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
