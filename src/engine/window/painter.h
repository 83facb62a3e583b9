#pragma once

#include "engine/window/texture_copies.h"

namespace Engine {

/// Draws the present frame with an SDL renderer, on a graphics card or in software.
class Painter {
public:
    explicit Painter(SDL_Renderer* renderer) : renderer(Own(renderer)), copies(renderer) {}

    SDL_Renderer* Renderer() const { return renderer.get(); }

    /// Does ahead a part of what would hold up a later painting.
    void Prepare() { copies.MakePageAhead(); }
    /// With every picture as sharp as it can be, however long that takes.
    void Paint();
    /// Waits for no picture. Draws nothing when the answer is `Missing`.
    PictureQuality PaintAtHand();

    /// What was painted, before it is presented.
    Bitmap ReadPixels() const;
    /// In the last painting.
    int DrawCallCount() const { return callCount; }
    /// For when the device has lost them.
    void ForgetTextures() { copies.Clear(); }

private:
    using Copy = TextureCopies::Copy;

    /// Triangles of one texture. Plain colour comes from the white pixel of any page.
    struct Call {
        SDL_Texture* texture = nullptr;
        bool hasPage = false;
        SDL_Rect scissor{};
        std::vector<DrawVertex> vertices = {};
    };

    template <class Finder>
    void LookUp(Finder find);
    void Draw();
    void Draw(const DrawList& list, std::span<const Copy* const> sources);
    void Add(std::span<const DrawVertex> triangles, const SDL_Rect& scissor, const Copy* source);
    void FinishCall();

    SdlOwned<SDL_Renderer> renderer;
    TextureCopies copies;
    /// Of each batch in the order of drawing; null for plain colour.
    std::vector<const Copy*> sources;
    Call call;
    int callCount = 0;
};

} // namespace Engine
