#include "engine/window/painter.h"

#include "engine/render/composer.h"
#include "engine/render/render_texture.h"
#include "engine/render/screen.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Engine {
namespace {

/// Vertices, of which each three form a triangle. The first two triangles may be a quad, which is a rectangle with its
/// corners in this order: bottom left, top left, top right, top right, bottom right, bottom left.
using Triangles = std::span<const DrawVertex>;

/// A scissor rectangle that doesn't cut anything.
constexpr SDL_Rect unlimited{0, 0, INT16_MAX, INT16_MAX};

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

/// Whether the first two triangles are a quad that has a single colour, and neither it nor its texture is rotated or
/// mirrored. Its corners may be slightly off, because of rounding errors. The y axis points down.
bool BeginsWithUprightQuad(Triangles v) {
    const auto isUpright = [&](Vector2 DrawVertex::* member, float tolerance) {
        const Vector2 bottomLeft = v[0].*member;
        const Vector2 topRight = v[2].*member;
        const auto isAt = [&](int corner, Vector2 place) {
            return Vector2::Distance(v[corner].*member, place) <= tolerance;
        };
        // The corners 1 to 5 are top left, top right, top right, bottom right and bottom left.
        return isAt(1, {bottomLeft.x, topRight.y}) && isAt(4, {topRight.x, bottomLeft.y}) && isAt(3, topRight) &&
               isAt(5, bottomLeft) && bottomLeft.x <= topRight.x && topRight.y <= bottomLeft.y;
    };
    return v.size() >= 6 && isUpright(&DrawVertex::position, 0.01f) && isUpright(&DrawVertex::uv, 0) &&
           std::ranges::count(v.first(6), v[0].color, &DrawVertex::color) == 6;
}

SDL_Rect PixelsBetween(Vector2 min, Vector2 max) {
    const int x = RoundToInt(min.x);
    const int y = RoundToInt(min.y);
    return {x, y, RoundToInt(max.x) - x, RoundToInt(max.y) - y};
}

/// If `target` extends beyond the clip rectangle, SDL may cut it and shorten `source` in proportion. If `source` is
/// only one texel wide or high, such as the middle of a frame, nothing might be left of it. So in each direction with a
/// single texel, this function cuts `target` and leaves `source` as it is.
SDL_Rect ClipWhereSourceIsOneTexel(SDL_Renderer* renderer, const SDL_Rect& target, const SDL_Rect& source) {
    SDL_Rect clip;
    SDL_Rect shown;
    SDL_RenderGetClipRect(renderer, &clip);
    if (!SDL_IntersectRect(&target, &clip, &shown))
        return {};
    SDL_Rect trimmed = target;
    if (source.w == 1) {
        trimmed.x = shown.x;
        trimmed.w = shown.w;
    }
    if (source.h == 1) {
        trimmed.y = shown.y;
        trimmed.h = shown.h;
    }
    return trimmed;
}

/// Converts texture coordinates to texels. The result is at least one texel wide and high, even if `min` and `max` are
/// the same.
SDL_Rect TexelsBetween(SDL_Texture* texture, Vector2 min, Vector2 max) {
    Vector2Int size;
    SDL_QueryTexture(texture, nullptr, nullptr, &size.x, &size.y);
    const SDL_Rect source = PixelsBetween(min.Scaled(size.ToFloat()), max.Scaled(size.ToFloat()));
    return {std::min(source.x, size.x - 1), std::min(source.y, size.y - 1), std::max(source.w, 1),
            std::max(source.h, 1)};
}

void CopyQuad(SDL_Renderer* renderer, SDL_Texture* texture, Triangles v) {
    const DrawVertex& bottomLeft = v[0];
    const DrawVertex& topLeft = v[1];
    const DrawVertex& topRight = v[2];
    const DrawVertex& bottomRight = v[4];
    const SDL_Rect source = TexelsBetween(texture, topLeft.uv, bottomRight.uv);
    // `bottomRight.position` may be rounded differently from the other corners. This could leave a gap between
    // neighbouring rectangles.
    const Vector2 end{topRight.position.x, bottomLeft.position.y};
    const SDL_Rect target = ClipWhereSourceIsOneTexel(renderer, PixelsBetween(topLeft.position, end), source);
    if (SDL_RectEmpty(&target))
        return;
    SDL_SetTextureColorMod(texture, v[0].color.r, v[0].color.g, v[0].color.b);
    SDL_SetTextureAlphaMod(texture, v[0].color.a);
    SDL_RenderCopy(renderer, texture, &source, &target);
}

/// Whether the first two triangles form a rectangle that has a single colour. The rectangle may be rotated or mirrored,
/// but the part of the texture that it shows must be upright.
bool BeginsWithTurnedQuad(Triangles v) {
    if (v.size() < 6 || std::ranges::count(v.first(6), v[0].color, &DrawVertex::color) != 6)
        return false;
    const DrawVertex& bottomLeft = v[0];
    const DrawVertex& topLeft = v[1];
    const DrawVertex& topRight = v[2];
    const DrawVertex& bottomRight = v[4];
    const Vector2 across = topRight.position - topLeft.position;
    const Vector2 down = bottomLeft.position - topLeft.position;
    const float tolerance = 0.01f * across.Magnitude() * down.Magnitude();
    const bool sharesDiagonal = v[3].position == topRight.position && v[5].position == bottomLeft.position;
    const bool isParallelogram = Vector2::Distance(bottomRight.position, bottomLeft.position + across) < 0.1f;
    const bool hasRightAngles = std::abs(across.Dot(down)) <= tolerance;
    const bool hasUprightUv = topLeft.uv == Vector2{bottomLeft.uv.x, topRight.uv.y} &&
                              bottomRight.uv == Vector2{topRight.uv.x, bottomLeft.uv.y};
    return sharesDiagonal && isParallelogram && hasRightAngles && hasUprightUv;
}

void CopyTurnedQuad(SDL_Renderer* renderer, SDL_Texture* texture, Triangles v) {
    const DrawVertex& bottomLeft = v[0];
    const DrawVertex& topLeft = v[1];
    const DrawVertex& topRight = v[2];
    const DrawVertex& bottomRight = v[4];
    const SDL_Rect source = TexelsBetween(texture, topLeft.uv, bottomRight.uv);
    const Vector2 across = topRight.position - topLeft.position;
    const Vector2 down = bottomLeft.position - topLeft.position;
    const Vector2 extent{across.Magnitude(), down.Magnitude()};
    // SDL rotates the rectangle about its centre, so it gets the place that it has without the rotation.
    const Vector2 corner = (bottomLeft.position + topRight.position - extent) / 2;
    const SDL_FRect target{corner.x, corner.y, extent.x, extent.y};
    // The picture is mirrored if `down` is a quarter turn anticlockwise from `across`. Relative to `across`, its top
    // and bottom are then swapped. This is the same as swapping left and right, and turning it by 180 degrees.
    const bool isMirrored = across.x * down.y < across.y * down.x;
    const float angle = std::atan2(across.y, across.x) * radiansToDegrees + (isMirrored ? 180 : 0);
    SDL_SetTextureColorMod(texture, v[0].color.r, v[0].color.g, v[0].color.b);
    SDL_SetTextureAlphaMod(texture, v[0].color.a);
    SDL_RenderCopyExF(renderer, texture, &source, &target, angle, nullptr,
                      isMirrored ? SDL_FLIP_HORIZONTAL : SDL_FLIP_NONE);
}

/// Whether an edge between these two corners would look like stairs.
bool IsJagged(const DrawVertex& from, const DrawVertex& to) {
    constexpr float visibleStep = 0.5f;
    const Vector2 edge = to.position - from.position;
    return std::min(std::abs(edge.x), std::abs(edge.y)) > visibleStep;
}

/// Whether the first two triangles are a quad with texture coordinates and jagged edges. It needn't be a rectangle: the
/// perspective narrows the far end of a line.
bool BeginsWithJaggedQuad(Triangles v) {
    const bool isQuad = v.size() >= 6 && v[3].position == v[2].position && v[5].position == v[0].position;
    // A quad with several colours may itself be a rim that fades out.
    return isQuad && v[2].uv != v[0].uv && v[2].color == v[0].color &&
           (IsJagged(v[0], v[1]) || IsJagged(v[1], v[2]) || IsJagged(v[2], v[4]) || IsJagged(v[4], v[0]));
}

/// Returns triangles that extend the jagged edges of a quad by one pixel, and fade out there. This smooths these edges.
/// The quad can be a part of a sliced picture, and then only those of its edges count that are edges of the picture.
std::vector<DrawVertex> FadingRimOf(Triangles quad) {
    const std::array corners{quad[0], quad[1], quad[2], quad[4]}; // Clockwise from the bottom left.
    const Vector2 up = (corners[1].position - corners[0].position).Normalized();
    const Vector2 right = (corners[2].position - corners[1].position).Normalized();
    // The edge `i` begins at the corner `i`.
    const auto shiftOfEdge = [&](size_t i, float uv, Vector2 outward) {
        const bool isEdgeOfPicture = uv == 0 || uv == 1;
        return isEdgeOfPicture && IsJagged(corners[i], corners[(i + 1) % 4]) ? outward : Vector2();
    };
    const std::array shifts{shiftOfEdge(0, corners[0].uv.x, -right), shiftOfEdge(1, corners[1].uv.y, up),
                            shiftOfEdge(2, corners[2].uv.x, right), shiftOfEdge(3, corners[3].uv.y, -up)};
    std::array rim = corners;
    for (size_t i = 0; i < rim.size(); ++i) {
        rim[i].position += shifts[i] + shifts[(i + 3) % 4];
        rim[i].color.a = 0;
    }
    std::vector<DrawVertex> triangles;
    for (size_t i = 0; i < rim.size(); ++i) {
        const size_t next = (i + 1) % 4;
        if (shifts[i] != Vector2())
            triangles.insert(triangles.end(), {corners[i], rim[i], rim[next], rim[next], corners[next], corners[i]});
    }
    return triangles;
}

DrawVertex Between(const DrawVertex& a, const DrawVertex& b) {
    return {(a.position + b.position) / 2, Color32::From(Color::Lerp(a.color.ToColor(), b.color.ToColor(), 0.5f)),
            (a.uv + b.uv) / 2};
}

/// Draws a triangle, but divides it first if it is large. In a large triangle, an integer overflow in SDL's software
/// renderer could read memory outside of the texture. Triangles that share an edge divide it at the same points, so
/// that there is no gap.
void DrawDivided(SDL_Renderer* renderer, SDL_Texture* texture, const DrawVertex& a, const DrawVertex& b,
                 const DrawVertex& c) {
    constexpr float maxEdge = 256;
    const float alongAB = Vector2::Distance(a.position, b.position);
    const float longest =
        std::max({alongAB, Vector2::Distance(b.position, c.position), Vector2::Distance(c.position, a.position)});
    // This is also true for NaN, which would otherwise be divided without end.
    if (!(longest > maxEdge))
        return DrawTriangles(renderer, texture, std::array{a, b, c});
    // Turns the triangle until its longest edge is the one from `a` to `b`, which is then divided.
    if (alongAB < longest)
        return DrawDivided(renderer, texture, b, c, a);
    const DrawVertex middle = Between(a, b);
    DrawDivided(renderer, texture, a, middle, c);
    DrawDivided(renderer, texture, middle, b, c);
}

/// Draws textured rectangles with SDL's functions for rectangles if possible, and everything else as triangles. SDL's
/// software renderer draws textured triangles without filtering and one texel off, which spoils texts and edges. Its
/// rectangles are exact.
void DrawInSoftware(SDL_Renderer* renderer, SDL_Texture* texture, Triangles vertices) {
    while (!vertices.empty()) {
        // All vertices of a triangle without a texture have `whiteUv`, so `plain` contains whole triangles.
        const auto firstTextured = std::ranges::find_if(
            vertices, [](const DrawVertex& vertex) { return vertex.uv != TextureCopies::whiteUv; });
        if (const Triangles plain(vertices.begin(), firstTextured); !plain.empty()) {
            DrawTriangles(renderer, nullptr, plain);
            vertices = vertices.subspan(plain.size());
            continue;
        }
        const bool isUpright = BeginsWithUprightQuad(vertices);
        const bool isQuad = isUpright || BeginsWithTurnedQuad(vertices);
        if (isUpright)
            CopyQuad(renderer, texture, vertices);
        else if (isQuad)
            CopyTurnedQuad(renderer, texture, vertices);
        else
            DrawDivided(renderer, texture, vertices[0], vertices[1], vertices[2]);
        vertices = vertices.subspan(isQuad ? 6 : 3);
    }
}

SDL_Rect ScissorOf(const DrawBatch& batch) {
    return PixelsBetween(batch.state.scissor.Min(), batch.state.scissor.Max());
}

Rect BoundsOf(Triangles triangles) {
    Vector2 min{INFINITY, INFINITY};
    Vector2 max = -min;
    for (const DrawVertex& vertex : triangles) {
        min = {std::min(min.x, vertex.position.x), std::min(min.y, vertex.position.y)};
        max = {std::max(max.x, vertex.position.x), std::max(max.y, vertex.position.y)};
    }
    return Rect::FromMinMax(min, max);
}

bool Contains(const SDL_Rect& outer, const Rect& inner) {
    return inner.x >= static_cast<float>(outer.x) && inner.XMax() <= static_cast<float>(outer.x + outer.w) &&
           inner.y >= static_cast<float>(outer.y) && inner.YMax() <= static_cast<float>(outer.y + outer.h);
}

} // namespace

Painter::Painter(SDL_Renderer* renderer)
    : renderer(Own(renderer)), isSoftware(IsSoftware(renderer)),
      textureCopies(renderer, /*isPremultiplied=*/!isSoftware) {}

void Painter::Paint() {
    FindBatchTextures([this](const DrawBatch::State& state) { return &textureCopies.FindOrAdd(state); });
    Draw();
}

PictureQuality Painter::PaintWithAvailableTextures() {
    FindBatchTextures([this](const DrawBatch::State& state) { return textureCopies.FindAvailable(state); });
    if (textureCopies.Quality() != PictureQuality::Missing)
        Draw();
    return textureCopies.Quality();
}

template <class Finder>
void Painter::FindBatchTextures(Finder find) {
    textureCopies.BeginPainting();
    batchTextures.clear();
    // `Compose` keeps its result, so `Draw` gets the same lists.
    for (const DrawList& list : Composer::Compose()) {
        for (const DrawBatch& batch : list.Batches()) {
            const SDL_Rect scissor = ScissorOf(batch);
            batchTextures.push_back(batch.state.texture && !SDL_RectEmpty(&scissor) ? find(batch.state) : nullptr);
        }
    }
}

void Painter::Draw() {
    drawCallCount = 0;
    std::span<const TextureCopy* const> remainingTextures = batchTextures;
    for (const DrawList& list : Composer::Compose()) {
        Draw(list, remainingTextures.first(list.Batches().size()));
        remainingTextures = remainingTextures.subspan(list.Batches().size());
    }
}

void Painter::Draw(const DrawList& list, std::span<const TextureCopy* const> textureOfEachBatch) {
    // The copy of a render texture is the SDL texture into which it is drawn.
    SDL_SetRenderTarget(Renderer(),
                        list.Target() ? textureCopies.FindOrAdd({.texture = list.Target()}).SdlTexture() : nullptr);
    SDL_RenderSetClipRect(Renderer(), nullptr);
    Color32 backdrop = Color32::From(list.Backdrop());
    backdrop.a = list.Target() ? 0 : 255;
    if (!isSoftware)
        backdrop = Premultiplied(backdrop);
    SDL_SetRenderDrawColor(Renderer(), backdrop.r, backdrop.g, backdrop.b, backdrop.a);
    SDL_RenderClear(Renderer());
    SDL_SetRenderDrawBlendMode(Renderer(), SDL_BLENDMODE_BLEND);
    for (size_t i = 0; i < textureOfEachBatch.size(); ++i) {
        const DrawBatch& batch = list.Batches()[i];
        // For SDL, an empty scissor rectangle means that drawing isn't limited. So a batch with such a rectangle is
        // skipped.
        if (const SDL_Rect scissor = ScissorOf(batch); !SDL_RectEmpty(&scissor))
            Add(std::span(list.Vertices()).subspan(batch.firstVertex, batch.vertexCount), scissor,
                textureOfEachBatch[i]);
    }
    FinishDrawCall();
}

/// Returns the SDL texture for triangles with this texture. Triangles without a texture use a white pixel, which is on
/// each page. So if the pending draw call uses a page, its texture fits them, too.
SDL_Texture* Painter::TextureFor(const TextureCopy* textureCopy) {
    if (textureCopy)
        return textureCopy->SdlTexture();
    return pendingCall.usesSharedPage ? pendingCall.texture : textureCopies.AnyPage().texture.get();
}

/// Adds triangles to the pending draw call if their texture and scissor allow this. Otherwise, they begin a new one.
void Painter::Add(Triangles triangles, const SDL_Rect& scissor, const TextureCopy* textureCopy) {
    const Rect bounds = BoundsOf(triangles);
    const bool isCut = !Contains(scissor, bounds);
    SDL_Texture* texture = TextureFor(textureCopy);
    // Triangles that their scissor doesn't cut can share a draw call with any scissor that contains them.
    const bool fitsScissor =
        isCut ? SDL_RectEquals(&scissor, &pendingCall.scissor) : Contains(pendingCall.scissor, bounds);
    if (texture != pendingCall.texture || !fitsScissor) {
        FinishDrawCall();
        pendingCall.texture = texture;
        // Many textures share a page. It also has a white pixel, which triangles without a texture use.
        pendingCall.usesSharedPage = !textureCopy || textureCopy->page;
        pendingCall.scissor = isCut ? scissor : unlimited;
    }
    while (!triangles.empty()) {
        // SDL's software renderer doesn't place rotated pictures exactly enough for a rim.
        const bool isJagged = !isSoftware && BeginsWithJaggedQuad(triangles);
        const Triangles next = triangles.first(isJagged ? 6 : 3);
        AddVertices(next, textureCopy);
        if (isJagged)
            AddVertices(FadingRimOf(next), textureCopy);
        triangles = triangles.subspan(next.size());
    }
}

void Painter::AddVertices(Triangles triangles, const TextureCopy* textureCopy) {
    for (const DrawVertex& vertex : triangles) {
        const Vector2 uv =
            textureCopy ? textureCopy->uv.Min() + vertex.uv.Scaled(textureCopy->uv.Size()) : TextureCopies::whiteUv;
        pendingCall.vertices.push_back({vertex.position, isSoftware ? vertex.color : Premultiplied(vertex.color), uv});
    }
}

void Painter::FinishDrawCall() {
    if (!pendingCall.vertices.empty()) {
        ++drawCallCount;
        SDL_RenderSetClipRect(Renderer(), &pendingCall.scissor);
        if (isSoftware)
            DrawInSoftware(Renderer(), pendingCall.texture, pendingCall.vertices);
        else
            DrawTriangles(Renderer(), pendingCall.texture, pendingCall.vertices);
    }
    pendingCall.vertices.clear();
    pendingCall.texture = nullptr;
    pendingCall.usesSharedPage = false;
}

Bitmap Painter::ReadPixels() const {
    const auto [width, height] = Screen::Size();
    Bitmap bitmap{Screen::Size(), std::vector<Color32>(static_cast<size_t>(width) * height)};
    // In a window, the picture can begin beside or below a black bar.
    SDL_Rect area;
    SDL_RenderGetViewport(Renderer(), &area);
    area = {area.x, area.y, width, height};
    if (SDL_RenderReadPixels(Renderer(), &area, SDL_PIXELFORMAT_RGBA32, bitmap.pixels.data(), width * 4) != 0)
        throw IoError(SDL_GetError());
    return bitmap;
}

} // namespace Engine
