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
    /// For each way.
    float duration = 0.5f;
    float minTransparency = 0.4f;
    Ease ease = Ease::InOutSine;

    static void Describe(Fields<PulsateSettings>& fields);
};

/// The extra renderers that fade in over parts of a focused object.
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
    Tween hiding;
};

/// The focus on one object: it gives the object's renderers a colour of their own, in place of the one that dims the
/// scene.
class VignetteTransition : public Object {
public:
    VignetteTransition(const SceneNode& target, Color highlightColor);

    /// For what has come to the object since. Does nothing if that is elsewhere.
    void Include(const SceneNode& newcomer);
    void SetColor(Color color);
    /// Adds up the progress of the fades that it lives through, so that a new one does not take it back.
    void SetFadeOutColor(Color startColor, Color endColor, float ratio);

    /// Fades all but the renderers at or beneath a node of that name.
    void Focus(const std::string& name, Color highlightColor, Color fadeColor, float duration);
    void Unfocus(Color color, float duration);
    void ClearFocus(bool clearSelected);

    /// Hands the renderers back to the scene's colour.
    void Reset();

    const Ref<VignetteHighlights> highlights;

private:
    struct Part {
        Handle<Renderer> renderer;
        /// Of the nodes from the renderer's up to, but without, the target.
        HashSet<std::string> path;
    };

    void AddParts(const SceneNode& node);

    Handle<const SceneNode> target;
    std::vector<Part> parts;
    std::optional<std::string> selectedName;
    Color selectedRendererDefaultColor = Color::White();
    Color currentColor = Color::White();
    float prevFadeOutColorRatio = 0;
    float currentFadeOutColorRatio = 0;
    Tween localFade;
};

} // namespace Pellory
