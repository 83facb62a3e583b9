#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/sdl_support.h"
#include "engine/window/page_packer.h"

#include <array>
#include <map>

namespace Engine {

enum class PictureQuality {
    /// At least one picture isn't available at any size yet.
    Missing,
    /// At least one picture is stretched, because it is only available at another size.
    Rough,
    Sharp
};

/// The copies of textures that a renderer needs for drawing. Most copies share a few large textures, which are called
/// pages, so that one draw call is enough for many pictures. If the pages are full, the copy that was unused for the
/// longest time is removed.
class TextureCopies {
public:
    struct Page {
        /// Null until the page is needed or `CreateTexturePageAhead` creates it.
        SdlOwned<SDL_Texture> texture = nullptr;
        PagePacker packer = {};
    };

    struct Copy {
        SDL_Texture* SdlTexture() const { return page ? page->texture.get() : ownTexture.get(); }

        /// The texture that was copied. As long as this handle exists, no other texture can get the same `Identity()`,
        /// which is a part of the copy's `Key`.
        Handle<Texture> original;
        size_t version = 0;
        int64_t lastUsedInPainting = 0;

        Page* page = nullptr;
        /// A texture for this copy alone. Null if the copy is on a page, which is a texture that many copies share.
        /// Only render textures, and copies for which no page has room, have a texture of their own.
        SdlOwned<SDL_Texture> ownTexture = nullptr;
        /// The area of the copy within its SDL texture, including the margin.
        PixelBlock place = {};
        /// The part of the SDL texture that contains the picture, without the margin around it. In texture coordinates.
        Rect uv{0, 0, 1, 1};
    };

    /// The texture coordinates of a white pixel, which is on each page. Triangles without a texture use it.
    static constexpr Vector2 whiteUv{1.5f / PagePacker::side, 1.5f / PagePacker::side};

    /// If `isPremultiplied` is true, the colours of the copies are multiplied by their alpha, and those of the vertices
    /// must be, too. Otherwise, filtering gives too much weight to the colours of transparent pixels, and white cards
    /// get dark lines along their shadows. SDL's software renderer can't draw such copies.
    TextureCopies(SDL_Renderer* renderer, bool isPremultiplied)
        : renderer(renderer), isPremultiplied(isPremultiplied) {}

    /// Creates the next page, which is a large texture for many copies. Otherwise, it would be created in the frame
    /// that needs it, and delay this frame.
    void CreateTexturePageAhead();

    /// Begins a new frame, and removes copies that were unused for a long time. Call `FindOrAdd` or `FindAvailable` for
    /// all textures of the frame before you draw any of them. These functions may change a texture of SDL, and if
    /// drawing with it has begun, SDL must finish this first.
    void BeginPainting();
    const Copy& FindOrAdd(const DrawBatch::State& state);
    /// Does the same as `FindOrAdd`, but leaves rasterising to worker threads, and doesn't wait for them. Until there
    /// is a copy at the scale in `state`, returns one at another scale, or null if there is none.
    const Copy* FindAvailable(const DrawBatch::State& state);
    /// Returns the lowest quality of the copies that were looked up since `BeginPainting`.
    PictureQuality Quality() const { return lowestQuality; }
    const Page& AnyPage() { return EnsureCreated(pages.front()); }
    /// Drops all copies, together with the large textures that contain them. Must be called when the graphics device
    /// has lost its textures.
    void Clear();

private:
    struct Key {
        explicit Key(const DrawBatch::State& state);
        auto operator<=>(const Key&) const = default;

        const void* texture;
        bool isGray;
        float scale;
    };

    /// Lets a worker thread turn a texture that is rasterised on demand into pixels.
    struct RasterJob {
        Ref<Texture> drawing;
        Key key;
        /// The pixels with their margin. Unlike in other bitmaps, the colours can be premultiplied. The pixels stay
        /// transparent if rasterising fails.
        Bitmap bitmap{{3, 3}, std::vector<Color32>(9, {0, 0, 0, 0})};
        std::atomic<bool> isDone = false;
    };

    /// A copy that was looked up but isn't available yet.
    struct RasterRequest {
        int64_t firstPainting;
        int64_t lastUsedInPainting;
        std::shared_ptr<RasterJob> job;
    };

    void StartRasterIfNeeded(RasterRequest& request, const Ref<Texture>& texture, const Key& key, bool hasOtherCopy);
    std::shared_ptr<RasterJob> StartRasterising(const Ref<Texture>& drawing, const Key& key) const;
    Copy* NearestCopy(const Key& key);
    const Copy& UpdateAndMarkUsed(Copy& copy, bool isGray);
    const Copy& Add(const Key& key, const Ref<Texture>& original, const Bitmap& pictureWithMargin);
    bool PlaceOnPage(Copy& copy);
    bool DropOldest();
    void Drop(std::map<Key, Copy>::iterator entry);
    Page& EnsureCreated(Page& page) const;
    SdlOwned<SDL_Texture> Create(Vector2Int size, SDL_TextureAccess access) const;

    SDL_Renderer* renderer;
    bool isPremultiplied;
    std::array<Page, 5> pages;
    std::map<Key, Copy> copies;
    std::map<Key, RasterRequest> rasterRequests;
    int64_t paintingCount = 0;
    int pixelsAdded = 0;
    PictureQuality lowestQuality = PictureQuality::Sharp;
};

} // namespace Engine
