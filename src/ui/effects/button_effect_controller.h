#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/tween/sequence.h"

namespace Engine {
class InterfaceParticles;
} // namespace Engine

namespace Nuvo {

class SpriteOverlayMeshEffect;

/// Plays a sparkle effect on a button again and again. It also moves the bright stripe of a `SpriteOverlayMeshEffect`,
/// but the stripe isn't drawn, because the engine has no shaders.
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
    /// The parent of the sparkle's node. Null stands for this component's own node.
    Handle<SceneNode> sparkleParentTransform;
    /// When the sparkle effect begins, in percent of `sheenDuration`.
    float sparkleDelayPercent = 90;
    float sheenDuration = 0.5f;
    /// The pause in seconds before the bright stripe moves over the button again.
    float sheenDelay = 1;
    /// The effect with the bright stripe. Null stands for the one on this component's node.
    Handle<SpriteOverlayMeshEffect> buttonSheenEffect;

    Handle<InterfaceParticles> particleInstance;
    Sequence animationSequence;
};

} // namespace Nuvo
