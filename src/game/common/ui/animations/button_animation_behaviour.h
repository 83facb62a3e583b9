#pragma once

#include "engine/input/handlers.h"
#include "engine/scene/component.h"
#include "runtime/enum_names.h"

namespace Pellory {

NAMED_ENUM(UIAnimationType, EXPAND_SCALE, MOVE_UP);

/// Animates a button: with `EXPAND_SCALE` it grows for a moment when it is pressed, and with `MOVE_UP` it jumps when it
/// is clicked.
class ButtonAnimationBehaviour : public Component, public IPressHandler, public IClickHandler {
public:
    void OnPointerDown(const PointerEvent&) override;
    void OnPointerUp(const PointerEvent&) override {}
    void OnPointerClick(const PointerEvent&) override;
    void AnimateButton();

    static void Describe(Fields<ButtonAnimationBehaviour>& fields);

private:
    bool isAnimated = true;
    UIAnimationType animationType = UIAnimationType::EXPAND_SCALE;
    /// The node that is animated. By default, this is the component's own node.
    Handle<SceneNode> animatedTransform;
    float scaleDuration = 0.3f;
    int swingsPerSecond = 1;
    float elasticity = 1;
    float scaleIncrease = 0.1f;
    float jumpDuration = 0.3f;
    float jumpPower = 15;
    int numJumps = 1;
};

} // namespace Pellory
