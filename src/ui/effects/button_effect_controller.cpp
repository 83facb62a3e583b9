/*
 * Runs an endless tween sequence while the component is enabled, which moves a stripe and starts a
 * particle effect once per round. The particles load separately: `OnSparkleArrived` stores them in
 * `particleInstance`, and until then `PlaySparkle` does nothing. `OnDisable` ends the sequence and
 * gives up the particles.
 */
#include "ui/effects/button_effect_controller.h"

#include "engine/particles/interface_particles.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"
#include "ui/effects/sprite_overlay_mesh_effect.h"

namespace Nuvo {

void ButtonEffectController::OnEnable() {
    // `OnDisable` can destroy the sparkle, so this creates a new one.
    if (!sparkleAddress.empty()) {
        AssetManager::Instantiate<InterfaceParticles>(
            sparkleAddress, /*releaseOnDestroy=*/true, {this, &ButtonEffectController::OnSparkleArrived},
            sparkleParentTransform ? sparkleParentTransform : Handle<SceneNode>(&Node()));
    }
    // The search result is kept for later. One of the two sources must provide the effect, because
    // it is dereferenced below.
    if (!buttonSheenEffect)
        buttonSheenEffect = GetComponent<SpriteOverlayMeshEffect>();
    // Moves the bright stripe of `buttonSheenEffect`.
    const Tween sweep = Tweens::Property(*buttonSheenEffect, &SpriteOverlayMeshEffect::OverlayOffset,
                                         &SpriteOverlayMeshEffect::SetOverlayOffset, 1, sheenDuration);
    // With the default values, a round lasts 0.5 + 1 = 1.5 seconds.
    animationSequence = Tweens::NewSequence().Append(sweep).AppendInterval(sheenDelay);
    // With the default values, this is 0.5 * 90 / 100 = 0.45 seconds into the round, shortly
    // before the sweep ends.
    animationSequence.InsertCallback(sheenDuration * sparkleDelayPercent / 100,
                                     {this, &ButtonEffectController::PlaySparkle});
    animationSequence.WithLoops(Tween::forever);
}

void ButtonEffectController::OnDisable() {
    // Emptying the field also lets `OnSparkleArrived` accept a new sparkle after the next
    // `OnEnable`.
    if (const Handle<InterfaceParticles> sparkle = std::exchange(particleInstance, nullptr))
        sparkle->Node().Destroy();
    // The sequence never ends by itself. It is killed before the reset, so that it can't move the
    // stripe again afterwards.
    animationSequence.Kill();
    if (buttonSheenEffect)
        buttonSheenEffect->SetOverlayOffset(0);
}

void ButtonEffectController::OnSparkleArrived(Handle<InterfaceParticles> sparkle) {
    // Keeps the sparkle only if it is still needed. While it was loading, this component may have been disabled, or
    // another sparkle may have arrived.
    if (IsActiveAndEnabled() && !particleInstance)
        particleInstance = sparkle;
    else if (sparkle)
        sparkle->Node().Destroy();
}

void ButtonEffectController::PlaySparkle() {
    if (particleInstance)
        particleInstance->Play();
}

void ButtonEffectController::Describe(Fields<ButtonEffectController>& fields) {
    fields.Add("sparkle", &ButtonEffectController::sparkleAddress)
        .Add("sparkleParent", &ButtonEffectController::sparkleParentTransform)
        .Add("sparkleDelayPercent", &ButtonEffectController::sparkleDelayPercent)
        .Add("sheen", &ButtonEffectController::buttonSheenEffect)
        .Add("sheenDuration", &ButtonEffectController::sheenDuration)
        .Add("sheenDelay", &ButtonEffectController::sheenDelay);
}

} // namespace Nuvo
