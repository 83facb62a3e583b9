/*
 * Gives the renderers of one object their own scene tint, which replaces the common one until
 * `Reset` removes it. The constructor and `Include` collect the renderers, and the fades then
 * paint them through `SetColor`, which also remembers the colour for later additions and fades.
 * Additional highlight renderers run on separate tweens, which are stopped together before the
 * renderers are hidden.
 */
#include "game/common/scenes/vignette_transition.h"

#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Returns the names of the node and its ancestors, up to but not including `root`.
HashSet<std::string> GetFullPath(Handle<SceneNode> node, const SceneNode& root) {
    HashSet<std::string> names;
    // For a renderer on "Handle" below "Door" below the root, the result is {"Handle", "Door"}, so
    // a search for either name finds it. The root's own name is left out and can't select a part.
    for (; node && node.Get() != &root; node = node->Parent())
        names.Add(node->Name());
    return names;
}

} // namespace

void PulsateSettings::Describe(Fields<PulsateSettings>& fields) {
    fields.Add("duration", &PulsateSettings::duration)
        .Add("minTransparency", &PulsateSettings::minTransparency)
        .Add("ease", &PulsateSettings::ease);
}

void VignetteHighlights::Show(const Handle<Renderer>& renderer, Color startColor, float duration,
                              const std::optional<PulsateSettings>& pulsate) {
    // Ends a running `Hide` at once. Otherwise it would later hide this renderer, too.
    hideTween.Complete();
    highlightRenderers.push_back(renderer);
    // `renderer` must exist here. The later paints check the handle, because the renderer may
    // disappear during a fade.
    renderer->SetEnabled(true);
    // Fades in to `defaultColor`. With `pulsate`, the highlight then pulses between this colour and a faint
    // `startColor`. In spite of its name, `minTransparency` is an alpha.
    const Tween fadeIn = TweenColor(renderer, startColor, defaultColor, duration);
    if (!pulsate)
        return;
    // The lambda copies its values because it runs after `Show` has returned. With the default
    // settings, the alpha falls to 0.4 in 0.5 seconds and rises again in another 0.5, without end.
    fadeIn.OnComplete({this, [=, this] {
                           const Color faintest = startColor.WithAlpha(pulsate->minTransparency);
                           TweenColor(renderer, defaultColor, faintest, pulsate->duration)
                               .WithEase(pulsate->ease)
                               .WithLoops(Tween::forever, LoopType::Yoyo);
                       }});
}

void VignetteHighlights::Hide(float duration) {
    // Stops the fades and the endless pulses first, since they would keep painting over the common
    // fade, which starts from `defaultColor` for all renderers.
    Tweens::KillAllOf(*this);
    hideTween = Tweens::Between(defaultColor, defaultColor.WithAlpha(0), duration,
                                {this, &VignetteHighlights::SetHighlightColor})
                    .OnComplete({this, &VignetteHighlights::HideAtOnce});
}

void VignetteHighlights::HideAtOnce() {
    Tweens::KillAllOf(*this);
    // The list is emptied here, so a later `Hide` or `Show` doesn't touch these renderers again.
    for (const Handle<Renderer>& renderer : std::exchange(highlightRenderers, {})) {
        if (renderer)
            renderer->SetEnabled(false);
    }
}

Tween VignetteHighlights::TweenColor(const Handle<Renderer>& renderer, Color from, Color to, float duration) {
    const auto paint = [renderer](Color color) {
        if (renderer)
            renderer->OwnMaterial()->SetColor(Material::colorProperty, color);
    };
    // Paints at once, so that a renderer that was just enabled doesn't show its old colour until
    // the first update of the tween.
    paint(from);
    return Tweens::Between(from, to, duration, {this, paint});
}

void VignetteHighlights::SetHighlightColor(Color color) {
    for (const Handle<Renderer>& renderer : highlightRenderers) {
        if (renderer)
            renderer->OwnMaterial()->SetColor(Material::colorProperty, color);
    }
}

VignetteTransition::VignetteTransition(const SceneNode& target, Color highlightColor)
    : highlights(New<VignetteHighlights>(highlightColor)), target(&target) {
    // `AddParts` measures paths from the member `target`, which must be set by now. Nothing is
    // tinted until the first `SetColor`.
    AddParts(target);
}

void VignetteTransition::Include(const SceneNode& addedNode) {
    if (!target || !addedNode.IsDescendantOf(*target))
        return;
    AddParts(addedNode);
    // Repaints all parts, so that the new ones match even in the middle of a fade.
    SetColor(currentColor);
}

void VignetteTransition::AddParts(const SceneNode& node) {
    // Inactive nodes are included, so that they already have the right tint when they appear
    // later.
    for (const Handle<Renderer>& renderer : node.GetComponentsInChildren<Renderer>(Inactive::Include))
        tintedParts.push_back({renderer, GetFullPath(&renderer->Node(), *target)});
}

void VignetteTransition::SetColor(Color color) {
    currentColor = color;
    for (const auto& [renderer, path] : tintedParts) {
        // The part that `Focus` has highlighted keeps the colour of the highlight.
        const bool isHighlighted = highlightedPartName && path.Contains(*highlightedPartName);
        if (renderer)
            renderer->OwnMaterial()->SetColor(Material::sceneTintProperty,
                                              isHighlighted ? selectedRendererDefaultColor : color);
    }
}

void VignetteTransition::SetFadeOutColor(Color startColor, Color endColor, float ratio) {
    // In a new fade, `ratio` begins at 0 again, but this object keeps the progress that it has already made.
    const float progress = std::max(ratio - prevFadeOutColorRatio, 0.0f);
    prevFadeOutColorRatio = ratio;
    currentFadeOutColorRatio += progress;
    SetColor(Color::Lerp(startColor, endColor, currentFadeOutColorRatio));
}

void VignetteTransition::Focus(const std::string& name, Color highlightColor, Color fadeColor, float duration) {
    ClearFocus(/*clearSelected=*/true);
    // The name and the colour must be set before the tween runs, because `SetColor` uses them to
    // leave the named part out of the fade.
    highlightedPartName = name;
    selectedRendererDefaultColor = highlightColor;
    tintFade = Tweens::Between(highlightColor, fadeColor, duration, {this, &VignetteTransition::SetColor});
}

void VignetteTransition::Unfocus(Color color, float duration) {
    // Keeps the name until the fade has ended. Otherwise the named part would jump to the dimmed
    // `currentColor` and brighten again with the rest.
    ClearFocus(/*clearSelected=*/false);
    tintFade = Tweens::Between(currentColor, color, duration, {this, &VignetteTransition::SetColor})
                   .OnComplete({this, [this] { highlightedPartName.reset(); }});
    highlights->Hide(duration);
}

void VignetteTransition::ClearFocus(bool clearSelected) {
    // The parts keep the colour that the fade has reached, since nothing is repainted here.
    tintFade.Kill();
    if (clearSelected)
        highlightedPartName.reset();
}

void VignetteTransition::Reset() {
    tintFade.Kill();
    highlights->HideAtOnce();
    // Once the list is empty, `SetColor` only records its colour and can't bring the separate tint
    // back.
    for (const Part& part : std::exchange(tintedParts, {})) {
        if (part.renderer)
            part.renderer->OwnMaterial()->RemoveColor(Material::sceneTintProperty);
    }
}

} // namespace Pellory
