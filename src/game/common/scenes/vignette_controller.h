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

/// Draws the player's eye in two independent ways: it dims the world but for one object, and it darkens the
/// screen but for a circle around a part of the interface. The persistent scene includes "Core/Vignette".
class VignetteController final : public SingletonBehaviour<VignetteController> {
public:
    /// A material with this colour is tinted by it, rather than dimmed with the world.
    static constexpr const char* GLOBAL_COLOR_PROPERTY = Material::sceneTintProperty;

    // These dim the world around one object.

    /// Cross-fades from the object that has the focus.
    void Focus(const SceneNode& target);
    void InstantFocus(const SceneNode& target);
    void Unfocus();
    /// Lets what has come to that object stand out with it.
    void Include(const SceneNode& newcomer);

    // These three work within the focused object.

    /// Dims all but what is at or beneath a node of that name, also in an object that `Focus` is called for later.
    void FocusOnLocal(const std::string& name);
    /// Also hides the highlights.
    void UnfocusFromLocal();
    void ShowLocalHighlight(const Handle<Renderer>& highlightRenderer, bool pulsate);

    // The rest dim the interface around a circle.

    /// The circle follows the node. Does nothing for one without a rectangle or a canvas.
    void FocusObject(const SceneNode& target);
    /// A circle that is still shrinking arrives first.
    void ClearObjectFocus();
    /// What the circle surrounds, from the middle of the canvas.
    const Rect& CurrentHighlightRect() const { return currentHighlightRect; }

    static void Describe(Fields<VignetteController>& fields);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void Clear();
    Tween FadeTo(Color endColor, float seconds);
    void SetColor(float ratio, Color startColor, Color endColor);
    void ResetIncompleteTransitions();

    void OnLateUpdate() override { PlaceCircle(); }
    /// Around the object at 1, and out of sight at 0.
    Tween TweenCircleTo(float closeness, float seconds);
    void PlaceCircle();
    void OnShrunk();
    void OnGrown();
    void GrowCircle();

    Color dimColor = Color::Gray();
    Color highlightColor = Color::White();
    float fadeInDuration = 0.3f;
    float fadeOutDuration = 0.25f;
    PulsateSettings pulsateSettings;
    Handle<CanvasGroup> highlightGroup;
    Handle<VignetteOverlay> overlay;
    float innerRadiusPercent = 1;
    float outerRadiusPercent = 1.5f;
    Handle<Canvas> rootCanvas;

    Ref<VignetteTransition> transition;
    /// Those that are still fading out.
    std::vector<Ref<VignetteTransition>> incompleteTransitions;
    Tween colorFade;
    /// What a screen shows, which may be open before the camera has come to its object.
    std::optional<std::string> localName;

    Handle<RectTransform> highlightedObject;
    /// Where the object was last seen.
    Rect highlightedRect;
    float circleCloseness = 0;
    Rect currentHighlightRect;
    Tween circleTween;
};

} // namespace Pellory
