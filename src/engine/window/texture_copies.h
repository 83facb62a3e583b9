#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/sdl_support.h"
#include "engine/window/page_packer.h"

#include <array>
#include <map>

namespace Engine {

enum class PictureQuality {
    /// A picture has nothing to show yet.
    Missing,
    /// One is stretched from another size.
    Rough,
    Sharp
};

/// A renderer's copies of the textures. They share a few pages, so that one call can draw many, nothing large is
/// allocated in the middle of the game, and the memory has a limit. What was unused for longest makes room.
class TextureCopies {
public:
    struct Page {
        /// Null until it is needed or there is time.
        SdlOwned<SDL_Texture> texture = nullptr;
        PagePacker packer = {};
    };

    struct Copy {
        SDL_Texture* Pixels() const { return page ? page->texture.get() : own.get(); }

        /// Also keeps the key's identity from being used again.
        Handle<Texture> original;
        size_t version = 0;
        int64_t lastPainting = 0;

        Page* page = nullptr;
        /// For a render texture, and for what finds no room on the pages.
        SdlOwned<SDL_Texture> own = nullptr;
        /// The pixels that it takes, margin included.
        PixelBlock place = {};
        /// The part that shows the picture, in texture coordinates.
        Rect uv{0, 0, 1, 1};
    };

    /// The middle of the white pixel that every page has for plain colour.
    static constexpr Vector2 whiteUv{1.5f / PagePacker::side, 1.5f / PagePacker::side};

    explicit TextureCopies(SDL_Renderer* renderer) : renderer(renderer) {}

    /// Makes a page now rather than when it is needed.
    void MakePageAhead();

    /// Begins a painting. All that it uses must be looked up before any of it is drawn: to change a texture,
    /// SDL would first finish what was drawn so far.
    void Begin();
    const Copy& Find(const DrawBatch::State& state);
    /// Leaves drawings to worker threads. Meanwhile it gives the nearest scale at hand, or null if there is none.
    const Copy* FindAtHand(const DrawBatch::State& state);
    /// The least of what was found since `Begin`.
    PictureQuality Quality() const { return quality; }
    const Page& AnyPage() { return Made(pages.front()); }
    /// For when the device has lost them.
    void Clear();

private:
    struct Key {
        explicit Key(const DrawBatch::State& state);
        auto operator<=>(const Key&) const = default;

        const void* texture;
        bool isGray;
        float scale;
    };

    /// A drawing that a worker turns into pixels.
    struct Raster {
        Ref<Texture> drawing;
        Key key;
        /// With its margin. Clear, should it fail.
        Bitmap bitmap{{3, 3}, std::vector<Color32>(9, {255, 255, 255, 0})};
        std::atomic<bool> isDone = false;
    };

    /// A copy that is wanted but not at hand.
    struct Request {
        int64_t firstPainting;
        int64_t lastPainting;
        std::shared_ptr<Raster> raster;
    };

    static std::shared_ptr<Raster> Start(const Ref<Texture>& drawing, const Key& key);
    Copy* Nearest(const Key& key);
    const Copy& Use(Copy& copy, bool isGray);
    const Copy& Add(const Key& key, const Ref<Texture>& original, const Bitmap& withMargin);
    bool PlaceOnPage(Copy& copy);
    bool DropOldest();
    void Drop(std::map<Key, Copy>::iterator entry);
    Page& Made(Page& page) const;
    SdlOwned<SDL_Texture> Create(Vector2Int size, SDL_TextureAccess access) const;

    SDL_Renderer* renderer;
    std::array<Page, 5> pages;
    std::map<Key, Copy> copies;
    std::map<Key, Request> requests;
    int64_t paintingCount = 0;
    int pixelsAdded = 0;
    PictureQuality quality = PictureQuality::Sharp;
};

} // namespace Engine
