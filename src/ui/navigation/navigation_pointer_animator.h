#pragma once

#include "engine/scene/component.h"
#include "engine/tween/tween.h"
#include "runtime/fields_fwd.h"

namespace Engine {
class Image;
}

namespace Nuvo {

/// Moves the guidance's hand back and forth. If there are several hands, all move in the same rhythm.
class NavigationPointerAnimator : public Component {
public:
    static void Describe(Fields<NavigationPointerAnimator>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override { bob.Kill(); }

private:
    Handle<Image> pointerImage;
    float pointerMovementDuration = 0.4f;
    float uiPointerMovementDistanceMin = 0;
    float uiPointerMovementDistanceMax = 30;
    Ease pointerMovementEase = Ease::InOutSine;
    float animationScale = 1;

    std::optional<Vector3> initialPosition;
    Tween bob;
};

} // namespace Nuvo
