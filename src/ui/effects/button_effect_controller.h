#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/tween/sequence.h"

namespace Engine {
class InterfaceParticles;
} // namespace Engine

namespace Nuvo {

class SpriteOverlayMeshEffect;

/// While it is enabled, sweeps a sheen over a button again and again, each time with a sparkle.
class ButtonEffectController : public UIComponent {
public:
    static void Describe(Fields<ButtonEffectController>& fields);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnSparkleArrived(Handle<InterfaceParticles> sparkle);
    void PlaySparkle();

    std::string sparkleAddress;
    /// Its own node unless another is given.
    Handle<SceneNode> sparkleParentTransform;
    /// Of the sweep's duration.
    float sparkleDelayPercent = 90;
    float sheenDuration = 0.5f;
    /// The pause after a sweep.
    float sheenDelay = 1;
    /// The one on its own node unless another is given.
    Handle<SpriteOverlayMeshEffect> buttonSheenEffect;

    Handle<InterfaceParticles> particleInstance;
    Sequence animationSequence;
};

} // namespace Nuvo
