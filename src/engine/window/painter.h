#pragma once

#include "engine/window/texture_copies.h"

namespace Engine {

/// Draws the current frame with an SDL renderer, which uses a graphics card or software.
class Painter {
public:
    explicit Painter(SDL_Renderer* renderer);

    SDL_Renderer* Renderer() const { return renderer.get(); }

    /// Creates a texture that a later frame may need, so that the frame isn't delayed by it.
    void CreateTexturePageAhead() { textureCopies.CreateTexturePageAhead(); }
    /// Draws the frame with all pictures as sharp as possible, even if this takes long.
    void Paint();
    /// Draws the frame with the pictures that are available now. If one of them isn't available at any size, draws
    /// nothing and returns `Missing`.
    PictureQuality PaintWithAvailableTextures();

    /// Returns the pixels that were drawn. Call this before they are presented.
    Bitmap ReadPixels() const;
    /// Returns how many draw calls the last frame needed.
    int DrawCallCount() const { return drawCallCount; }
    /// Drops the copies of all textures. Must be called when the graphics device has lost its textures.
    void ForgetTextures() { textureCopies.Clear(); }

private:
    using TextureCopy = TextureCopies::Copy;

    /// Triangles that a graphics card draws with one draw call. If their texture is a page of `TextureCopies`, it has a
    /// white pixel for triangles without a texture.
    struct DrawCall {
        SDL_Texture* texture = nullptr;
        bool usesSharedPage = false;
        SDL_Rect scissor{};
        std::vector<DrawVertex> vertices = {};
    };

    template <class Finder>
    void FindBatchTextures(Finder find);
    void Draw();
    void Draw(const DrawList& list, std::span<const TextureCopy* const> textureOfEachBatch);
    SDL_Texture* TextureFor(const TextureCopy* textureCopy);
    void Add(std::span<const DrawVertex> triangles, const SDL_Rect& scissor, const TextureCopy* textureCopy);
    void AddVertices(std::span<const DrawVertex> triangles, const TextureCopy* textureCopy);
    void FinishDrawCall();

    SdlOwned<SDL_Renderer> renderer;
    bool isSoftware;
    TextureCopies textureCopies;
    /// For each batch, in the order of drawing, the copy of its texture. Null if the batch has no texture or can't be
    /// seen, or if its texture hasn't been copied yet.
    std::vector<const TextureCopy*> batchTextures;
    DrawCall pendingCall;
    int drawCallCount = 0;
};

} // namespace Engine
