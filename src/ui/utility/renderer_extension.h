#pragma once

#include "engine/math/color.h"
#include "engine/tween/tween.h"

namespace Engine {
class Renderer;
}

namespace Nuvo {

/// Fades a renderer through a material of its own, so that those it shared one with stay as they are.
class RendererExtension {
public:
    static Tween FadeIn(Renderer& renderer, float duration, Callback<> onComplete = {}) {
        return Fade(renderer, 1, duration, std::move(onComplete));
    }
    static Tween FadeOut(Renderer& renderer, float duration, Callback<> onComplete = {}) {
        return Fade(renderer, 0, duration, std::move(onComplete));
    }
    static Tween Fade(Renderer& renderer, float targetAlpha, float duration, Callback<> onComplete = {});
    static Tween TweenColor(Renderer& renderer, Color start, Color target, float duration, Callback<> onComplete = {});
};

} // namespace Nuvo
