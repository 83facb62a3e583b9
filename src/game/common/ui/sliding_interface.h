#pragma once

#include "engine/math/animation_curve.h"
#include "engine/math/vector.h"
#include "engine/scene/component.h"
#include "runtime/callback.h"

namespace Engine {
class CanvasGroup;
class RectTransform;
} // namespace Engine

namespace Pellory {

/// Controls that slide in together, each to its own place, and slide out again. They are invisible at first.
class SlidingInterface final : public Component {
public:
    struct Part {
        Handle<RectTransform> rect;
        /// The control's position while it is hidden, relative to `openPosition`.
        Vector2 hiddenOffset;
        Vector2 openPosition = {};
        float duration = 0.4f;
        float delay = 0;

        static void Describe(Fields<Part>& fields);
    };

    /// This and the next function do nothing if the controls are already in the requested state, or on the way to it.
    /// `onClosed` runs when all controls are invisible, unless `Open` is called before that.
    void Open();
    void Close(const Callback<>& onClosed = {});
    bool IsOpen() const { return isOpen; }

    static void Describe(Fields<SlidingInterface>& fields);
    static void Wire(SlidingInterface& interface);

protected:
    void OnCreate() override;

private:
    void Slide(const Callback<>& onComplete);

    Handle<CanvasGroup> group;
    float fadeDuration = 0.3f;
    AnimationCurve curve;
    std::vector<Part> parts;
    bool isOpen = false;
};

} // namespace Pellory
