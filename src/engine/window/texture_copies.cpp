#include "engine/window/texture_copies.h"

#include "engine/frame/worker_pool.h"
#include "engine/render/render_texture.h"
#include "runtime/console.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Engine {
namespace {

/// Each picture is surrounded by a margin, because filtering also reads the pixels next to its edges. Without a margin,
/// the neighbouring picture would be visible there.
constexpr Vector2Int margin{1, 1};
/// A copy of a texture that is rasterised on demand counts as large if one of its sides is longer than this, in pixels.
/// Most copies share large textures, which are called pages. If there is room, large copies are placed on the last
/// pages, and others on the first ones. So icons and glyphs are together, and one draw call can draw many of them.
constexpr int largeSide = 256;
/// The largest side length, in pixels, at which `FindAvailable` rasterises a texture that has no copy yet. A small copy
/// is ready sooner.
constexpr float largestFirstSide = 512;
/// A picture that is shown at a smaller scale than this is probably growing, such as a speech bubble that opens.
constexpr float growingScale = 0.15f;
/// The total size of a frame's new copies, in pixels, after which `FindAvailable` adds no more, because copying takes
/// time. But a texture that can't be drawn with a copy at another scale still gets its copy.
constexpr int maxPixelsPerPainting = 1 << 18;
constexpr int paintingsToKeepUnused = 300;
/// The number of frames for which a texture must be drawn at the same scale before a sharp copy replaces the stretched
/// one. While the texture is growing or shrinking, a sharp copy would soon be useless.
constexpr int paintingsUntilSteady = 3;

const SDL_BlendMode premultipliedBlendMode =
    SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                               SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);

/// Says how the colours of a picture are changed in its copy.
struct Coloring {
    bool isGray;
    bool isPremultiplied;
};

void TurnGray(Bitmap& bitmap) {
    for (Color32& pixel : bitmap.pixels)
        pixel.r = pixel.g = pixel.b = SaturatingCast<uint8_t>(pixel.ToColor().Grayscale() * 255);
}

/// Returns a part of a picture with a margin around it. At the edges of the picture, the margin repeats the outermost
/// pixels.
Bitmap WithMargin(const Bitmap& picture, const PixelBlock& block, Coloring coloring) {
    Bitmap part{block.size + margin + margin, {}};
    part.pixels.reserve(static_cast<size_t>(part.size.x) * part.size.y);
    const Vector2Int corner = block.corner - margin;
    for (int y = corner.y; y < corner.y + part.size.y; ++y) {
        const Color32* row = &picture.pixels[static_cast<size_t>(Clamp(y, 0, picture.size.y - 1)) * picture.size.x];
        for (int x = corner.x; x < corner.x + part.size.x; ++x)
            part.pixels.push_back(row[Clamp(x, 0, picture.size.x - 1)]);
    }
    if (coloring.isGray)
        TurnGray(part);
    if (coloring.isPremultiplied)
        std::ranges::transform(part.pixels, part.pixels.begin(), &Premultiplied);
    return part;
}

Bitmap PixelsWithMargin(const Texture& texture, float scale, Coloring coloring) {
    const Bitmap drawn = texture.IsRasterisedOnDemand() ? texture.Rasterise(scale) : Bitmap();
    const Bitmap& picture = texture.IsRasterisedOnDemand() ? drawn : texture.Pixels();
    return WithMargin(picture, {{}, picture.size}, coloring);
}

/// Returns the scale at which `FindAvailable` rasterises a texture that has no copy yet. For a large texture, this
/// doesn't depend on `wantedScale`: a larger copy would take too long. With a smaller one, a texture that grows would
/// look blurred, such as a wall that rises and is flat at first. For the same reason, a small texture that is probably
/// growing is rasterised at its own size.
float ScaleOfFirstCopy(const Texture& texture, float wantedScale) {
    const float limitedScale = largestFirstSide / std::max(texture.Width(), texture.Height());
    const bool isLarge = limitedScale < 1;
    return isLarge ? limitedScale : std::min(limitedScale, wantedScale < growingScale ? 1 : wantedScale);
}

void Write(const TextureCopies::Copy& copy, Vector2Int corner, const Bitmap& pixels) {
    const SDL_Rect area{copy.place.corner.x + corner.x, copy.place.corner.y + corner.y, pixels.size.x, pixels.size.y};
    SDL_UpdateTexture(copy.SdlTexture(), &area, pixels.pixels.data(), pixels.size.x * 4);
}

} // namespace

TextureCopies::Key::Key(const DrawBatch::State& state)
    : texture(state.texture.Identity()), isGray(state.isGray && !state.texture.Is<RenderTexture>()),
      scale(state.textureScale) {}

void TextureCopies::CreateTexturePageAhead() {
    const auto next = std::ranges::find_if(pages, [](const Page& page) { return !page.texture; });
    if (next != pages.end())
        EnsureCreated(*next);
}

void TextureCopies::BeginPainting() {
    // Forgets the requests that the previous frame didn't need any longer.
    std::erase_if(rasterRequests,
                  [this](const auto& entry) { return entry.second.lastUsedInPainting < paintingCount; });
    for (auto entry = copies.begin(); entry != copies.end();) {
        const auto each = entry++;
        const bool isOriginalGone = !each->second.original;
        if (isOriginalGone || paintingCount - each->second.lastUsedInPainting > paintingsToKeepUnused)
            Drop(each);
    }
    ++paintingCount;
    pixelsAdded = 0;
    lowestQuality = PictureQuality::Sharp; // `FindAvailable` may lower this.
}

const TextureCopies::Copy& TextureCopies::FindOrAdd(const DrawBatch::State& state) {
    const Key key(state);
    if (const auto known = copies.find(key); known != copies.end())
        return UpdateAndMarkUsed(known->second, key.isGray);
    if (!state.texture.Is<RenderTexture>())
        return Add(key, state.texture, PixelsWithMargin(*state.texture, key.scale, {key.isGray, isPremultiplied}));
    // A render texture has no pixels to copy, so `UpdateAndMarkUsed` only marks this copy as used. `Painter::Draw`
    // draws the content into its SDL texture.
    Copy target{.original = state.texture, .ownTexture = Create(state.texture->Size(), SDL_TEXTUREACCESS_TARGET)};
    return UpdateAndMarkUsed(copies.emplace(key, std::move(target)).first->second, key.isGray);
}

const TextureCopies::Copy* TextureCopies::FindAvailable(const DrawBatch::State& state) {
    const Key key(state);
    if (!state.texture->IsRasterisedOnDemand() || copies.contains(key))
        return &FindOrAdd(state);

    RasterRequest& request = rasterRequests.try_emplace(key, paintingCount).first->second;
    request.lastUsedInPainting = paintingCount;
    // Copying takes time. A texture that already has another copy can wait for the next frame.
    const bool mayAddNow = !NearestCopy(key) || pixelsAdded < maxPixelsPerPainting;
    if (request.job && request.job->isDone && mayAddNow) {
        const std::shared_ptr<RasterJob> finishedJob = std::exchange(request.job, nullptr);
        const Copy& copy = Add(finishedJob->key, state.texture, finishedJob->bitmap);
        // For the first copy of a texture, `StartRasterIfNeeded` may have chosen another scale.
        if (finishedJob->key == key)
            return &copy;
    }
    Copy* nearest = NearestCopy(key);
    StartRasterIfNeeded(request, state.texture, key, /*hasOtherCopy=*/nearest != nullptr);
    lowestQuality = std::min(lowestQuality, nearest ? PictureQuality::Rough : PictureQuality::Missing);
    return nearest ? &UpdateAndMarkUsed(*nearest, key.isGray) : nullptr;
}

/// Lets a worker thread rasterise the texture if it has no copy yet, or if its scale hasn't changed for some frames.
/// Each scale has its own request, so the age of `request` shows how long the scale has been the same.
void TextureCopies::StartRasterIfNeeded(RasterRequest& request, const Ref<Texture>& texture, const Key& key,
                                        bool hasOtherCopy) {
    const bool isScaleSteady = paintingCount - request.firstPainting >= paintingsUntilSteady;
    if (request.job || (hasOtherCopy && !isScaleSteady))
        return;
    Key jobKey = key;
    // The first copy has a limited size, so that it is ready sooner.
    if (!hasOtherCopy)
        jobKey.scale = ScaleOfFirstCopy(*texture, key.scale);
    request.job = StartRasterising(texture, jobKey);
}

std::shared_ptr<TextureCopies::RasterJob> TextureCopies::StartRasterising(const Ref<Texture>& drawing,
                                                                          const Key& key) const {
    const auto job = std::make_shared<RasterJob>(drawing, key);
    WorkerPool::Run([job, coloring = Coloring{key.isGray, isPremultiplied}] {
        RunAndLogErrors(job->drawing.Get(),
                        [&] { job->bitmap = PixelsWithMargin(*job->drawing, job->key.scale, coloring); });
        job->isDone = true;
    });
    return job;
}

/// Returns the copy with the same texture and the same `isGray` at the next larger scale, or if there is none, at the
/// next smaller scale. Returns null if there is no such copy.
TextureCopies::Copy* TextureCopies::NearestCopy(const Key& key) {
    const auto isOfSame = [&](const auto& entry) {
        return entry.first.texture == key.texture && entry.first.isGray == key.isGray;
    };
    // `copies` is sorted by texture, then by `isGray`, and then by scale.
    const auto larger = copies.lower_bound(key);
    if (larger != copies.end() && isOfSame(*larger))
        return &larger->second;
    return larger != copies.begin() && isOfSame(*std::prev(larger)) ? &std::prev(larger)->second : nullptr;
}

/// Copies the pixels again that have changed in the original texture. `isGray` says whether the copy is a gray one.
const TextureCopies::Copy& TextureCopies::UpdateAndMarkUsed(Copy& copy, bool isGray) {
    for (const PixelBlock& block : copy.original->ChangesSince(copy.version))
        Write(copy, block.corner, WithMargin(copy.original->Pixels(), block, {isGray, isPremultiplied}));
    copy.version = copy.original->Version();
    copy.lastUsedInPainting = paintingCount;
    return copy;
}

const TextureCopies::Copy& TextureCopies::Add(const Key& key, const Ref<Texture>& original,
                                              const Bitmap& pictureWithMargin) {
    Copy copy{.original = original, .version = original->Version(), .place = {{}, pictureWithMargin.size}};
    // If the copy doesn't fit on a page, removes old copies. If nothing can be removed, the copy gets a texture of its
    // own.
    while (!copy.page && !copy.ownTexture) {
        if (!PlaceOnPage(copy) && !DropOldest())
            copy.ownTexture = Create(copy.place.size, SDL_TEXTUREACCESS_STATIC);
    }
    const Vector2 whole = copy.page ? Vector2::One() * PagePacker::side : copy.place.size.ToFloat();
    const Vector2 corner = (copy.place.corner + margin).ToFloat();
    const Vector2 size = (copy.place.size - margin - margin).ToFloat();
    copy.uv = {corner.x / whole.x, corner.y / whole.y, size.x / whole.x, size.y / whole.y};
    Write(copy, /*corner=*/{}, pictureWithMargin);
    pixelsAdded += pictureWithMargin.size.x * pictureWithMargin.size.y;
    return UpdateAndMarkUsed(copies.emplace(key, std::move(copy)).first->second, key.isGray);
}

bool TextureCopies::PlaceOnPage(Copy& copy) {
    const Vector2Int size = copy.place.size;
    const int side = std::max(size.x, size.y);
    if (side > PagePacker::side)
        return false;
    // The textures of a `GlyphAtlas` are wide, too, but they aren't rasterised on demand. So they are placed with the
    // icons.
    const bool isLarge = copy.original->IsRasterisedOnDemand() && side > largeSide;
    for (size_t i = 0; i < pages.size(); ++i) {
        // Large copies begin with the last page, so that icons and glyphs are together on the first ones.
        const size_t pageIndex = isLarge ? pages.size() - 1 - i : i;
        Page& page = EnsureCreated(pages[pageIndex]);
        if (const std::optional<Vector2Int> corner = page.packer.Reserve(size)) {
            copy.page = &page;
            copy.place.corner = *corner;
            return true;
        }
    }
    return false;
}

/// Removes the copy that has not been used for the longest time from its page. Keeps the copies that this frame or the
/// previous one has used. Returns false if there is nothing to remove.
bool TextureCopies::DropOldest() {
    auto oldest = copies.end();
    for (auto entry = copies.begin(); entry != copies.end(); ++entry) {
        const int64_t last = entry->second.lastUsedInPainting;
        if (entry->second.page && last < paintingCount - 1 &&
            (oldest == copies.end() || last < oldest->second.lastUsedInPainting))
            oldest = entry;
    }
    if (oldest == copies.end())
        return false;
    Drop(oldest);
    return true;
}

void TextureCopies::Drop(std::map<Key, Copy>::iterator entry) {
    const Copy& copy = entry->second;
    if (copy.page)
        copy.page->packer.GiveBack(copy.place);
    copies.erase(entry);
}

TextureCopies::Page& TextureCopies::EnsureCreated(Page& page) const {
    if (page.texture)
        return page;
    // The first pixels of each page are white, for triangles without a texture.
    constexpr int whiteSide = 3;
    page.texture = Create({PagePacker::side, PagePacker::side}, SDL_TEXTUREACCESS_STATIC);
    page.packer.Reserve({whiteSide, whiteSide});
    const std::vector<Color32> white(whiteSide * whiteSide, {255, 255, 255, 255});
    const SDL_Rect area{0, 0, whiteSide, whiteSide};
    SDL_UpdateTexture(page.texture.get(), &area, white.data(), whiteSide * 4);
    return page;
}

SdlOwned<SDL_Texture> TextureCopies::Create(Vector2Int size, SDL_TextureAccess access) const {
    SdlOwned<SDL_Texture> texture = Own(SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, access, size.x, size.y));
    SDL_SetTextureBlendMode(texture.get(), isPremultiplied ? premultipliedBlendMode : SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(texture.get(), SDL_ScaleModeLinear);
    return texture;
}

void TextureCopies::Clear() {
    copies.clear();
    pages = {};
}

} // namespace Engine
