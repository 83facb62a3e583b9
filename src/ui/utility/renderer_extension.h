#pragma once

#include "engine/math/color.h"
#include "engine/tween/tween.h"

namespace Engine {
class Renderer;
}

namespace Nuvo {

/// Animates the colour or opacity of a renderer. The renderer gets its own copy of the material, so that other
/// renderers with this material don't change.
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
