#pragma once

#include "engine/math/rect.h"
#include "engine/render/material.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/scenes/vignette_transition.h"

namespace Engine {
class Canvas;
class CanvasGroup;
class RectTransform;
} // namespace Engine

namespace Pellory {

class VignetteOverlay;

/// Directs the player's attention in two independent ways: it dims the scene except for one object, and it darkens the
/// screen except for a circle around one part of the interface. The persistent scene contains the only instance.
class VignetteController final : public SingletonBehaviour<VignetteController> {
public:
    /// The name of a colour property of materials. If a renderer's material has this property, its colour tints the
    /// renderer, and the renderer isn't dimmed with the rest of the scene.
    static constexpr const char* GLOBAL_COLOR_PROPERTY = Material::sceneTintProperty;

    // The next functions dim the scene around one object.

    /// Dims the scene except for `target`. The object that had the focus before fades to the dimmed colour.
    void Focus(const SceneNode& target);
    void InstantFocus(const SceneNode& target);
    void Unfocus();
    /// Colours `addedNode` like the other nodes of the focused object. Call this for a node that was added to the
    /// object after `Focus`.
    void Include(const SceneNode& addedNode);

    // The next three functions direct the player's attention to a part of the focused object.

    /// Dims the focused object, too, so that only its nodes with this name and their descendants stay bright. This also
    /// applies to objects that `Focus` selects later. Characters disappear, because they may stand in front.
    void FocusOnLocal(const std::string& name);
    /// Makes the whole focused object bright again after `FocusOnLocal`. Also hides the highlights that
    /// `ShowLocalHighlight` has shown.
    void UnfocusFromLocal();
    void ShowLocalHighlight(const Handle<Renderer>& highlightRenderer, bool pulsate);

    // The remaining functions darken the interface around a circle.

    /// Darkens the interface except for a circle around the node. The circle follows the node. Does nothing if the node
    /// has no `RectTransform` or isn't part of a canvas.
    void FocusObject(const SceneNode& target);
    /// Removes the circle by widening it until it is off the screen. If `FocusObject` is still shrinking the circle,
    /// the widening begins afterwards.
    void ClearObjectFocus();
    /// Returns the rectangle around which `FocusObject` leaves a bright circle. Its coordinates are relative to the
    /// middle of the canvas.
    const Rect& CurrentHighlightRect() const { return currentHighlightRect; }

    static void Describe(Fields<VignetteController>& fields);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void Clear();
    Tween FadeTo(Color endColor, float seconds);
    void SetColor(float ratio, Color startColor, Color endColor);
    void ResetFormerObjects();
    void SetFigureAlpha(float alpha);
    void FadeFigures(float alpha, float seconds);

    void OnLateUpdate() override { PlaceCircle(); }
    /// Shrinks or widens the circle. If `target` is 1, the circle surrounds the object in the end. At 0, it is out of
    /// sight.
    Tween TweenShrunkFraction(float target, float seconds);
    void PlaceCircle();
    void OnCircleShrunk();
    void OnCircleGrown();
    void GrowCircle();

    Color dimColor = Color::Gray();
    Color highlightColor = Color::White();
    float fadeInDuration = 0.3f;
    float fadeOutDuration = 0.25f;
    PulsateSettings pulsateSettings;
    /// The material that all characters share.
    Ref<Material> figures;
    Handle<CanvasGroup> highlightGroup;
    Handle<VignetteOverlay> overlay;
    float innerRadiusFactor = 1;
    float outerRadiusFactor = 1.5f;
    Handle<Canvas> vignetteCanvas;

    Ref<VignetteTransition> focusedObject;
    /// The objects that had the focus before and are still fading.
    std::vector<Ref<VignetteTransition>> formerObjects;
    Tween colorFade;
    Tween figureFade;
    /// The name that was passed to `FocusOnLocal`. `Focus` uses it again, because a screen may call `FocusOnLocal`
    /// before any object has the focus.
    std::optional<std::string> focusedPartName;

    Handle<RectTransform> highlightedObject;
    /// The last known rectangle of `highlightedObject`, in the coordinates of `vignetteCanvas`.
    Rect objectRect;
    float shrunkFraction = 0;
    Rect currentHighlightRect;
    Tween circleTween;
};

} // namespace Pellory
