/*
 * Tweens the colour of a renderer's own material. Fades keep the colour and change only its alpha.
 */
#include "ui/utility/renderer_extension.h"

#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/tween/tweens.h"

namespace Nuvo {

Tween RendererExtension::Fade(Renderer& renderer, float targetAlpha, float duration, Callback<> onComplete) {
    // A fade starts from the current alpha, not from 0 or 1: at 0.4, `FadeOut` goes from 0.4 to 0.
    // Without a material, it starts from white.
    const Color start = renderer.SharedMaterial() ? renderer.SharedMaterial()->GetColor() : Color::White();
    return TweenColor(renderer, start, start.WithAlpha(targetAlpha), duration, std::move(onComplete));
}

Tween RendererExtension::TweenColor(Renderer& renderer, Color start, Color target, float duration,
                                    Callback<> onComplete) {
    const auto paint = [&renderer](Color color) { renderer.OwnMaterial()->SetColor(Material::colorProperty, color); };
    // Shows the start colour at once, before the tween's first step.
    paint(start);
    return Tweens::Between(start, target, duration, {&renderer, paint}).OnComplete(std::move(onComplete));
}

} // namespace Nuvo
