#pragma once

#include "engine/math/color.h"
#include "engine/tween/tween.h"
#include "runtime/hash_set.h"

namespace Engine {
class Renderer;
class SceneNode;
} // namespace Engine

namespace Pellory {

struct PulsateSettings {
    /// The duration of one fade, either out or in. In seconds.
    float duration = 0.5f;
    float minTransparency = 0.4f;
    Ease ease = Ease::InOutSine;

    static void Describe(Fields<PulsateSettings>& fields);
};

/// Highlights parts of the focused object by means of additional renderers, which it fades in and out.
class VignetteHighlights : public Object {
public:
    explicit VignetteHighlights(Color defaultColor) : defaultColor(defaultColor) {}

    void Show(const Handle<Renderer>& renderer, Color startColor, float duration,
              const std::optional<PulsateSettings>& pulsate);
    void Hide(float duration);
    void HideAtOnce();

private:
    Tween TweenColor(const Handle<Renderer>& renderer, Color from, Color to, float duration);
    void SetHighlightColor(Color color);

    Color defaultColor;
    std::vector<Handle<Renderer>> highlightRenderers;
    Tween hideTween;
};

/// Colours one object of the scene separately, so that it stays bright while the rest of the scene is dimmed.
class VignetteTransition : public Object {
public:
    VignetteTransition(const SceneNode& target, Color highlightColor);

    /// Colours `addedNode`, a node that was added to the focused object later, like the other nodes of the object. Does
    /// nothing if `addedNode` isn't a descendant of the object.
    void Include(const SceneNode& addedNode);
    void SetColor(Color color);
    /// Sets the colour of an object that has lost the focus. `ratio` is the progress of the current fade. If a new fade
    /// begins before the last one has ended, the object keeps the progress that it has already made.
    void SetFadeOutColor(Color startColor, Color endColor, float ratio);

    /// Highlights one part of the focused object: the nodes called `name` and their descendants keep `highlightColor`.
    /// The rest of the object fades from `highlightColor` to `fadeColor`.
    void Focus(const std::string& name, Color highlightColor, Color fadeColor, float duration);
    void Unfocus(Color color, float duration);
    void ClearFocus(bool clearSelected);

    /// Ends the focus: hides the highlights, and tints the object like the rest of the scene again.
    void Reset();

    const Ref<VignetteHighlights> highlights;

private:
    struct Part {
        Handle<Renderer> renderer;
        /// The names of the renderer's node and of its ancestors, up to but not including `target`.
        HashSet<std::string> path;
    };

    void AddParts(const SceneNode& node);

    Handle<const SceneNode> target;
    std::vector<Part> tintedParts;
    std::optional<std::string> highlightedPartName;
    Color selectedRendererDefaultColor = Color::White();
    Color currentColor = Color::White();
    float prevFadeOutColorRatio = 0;
    float currentFadeOutColorRatio = 0;
    Tween tintFade;
};

} // namespace Pellory
