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

/// Controls that come in together, each sliding to its place, and leave the same way. They start out of sight, and
/// take no touches while they leave.
class SlidingInterface final : public Component {
public:
    struct Part {
        Handle<RectTransform> rect;
        /// How far from its place it starts.
        Vector2 offset;
        Vector2 place = {};
        float duration = 0.4f;
        float delay = 0;

        static void Describe(Fields<Part>& fields);
    };

    /// These two do nothing when it is there already, or on its way. `onClosed` runs once all has faded, unless it
    /// opens again before.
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
