/*
 * Creates a particle effect when a condition becomes true and destroys it when the condition
 * becomes false. Loading ends in a callback, so `isLoading` and `effectInstance` together ensure
 * that there is at most one request or effect at a time.
 */
#include "ui/widgets/display/interface_particle_widget.h"

#include "engine/particles/interface_particles.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Nuvo {

void InterfaceParticleWidget::PlayParticlesOnEnable::OnEnable() {
    if (const auto particles = GetComponent<InterfaceParticles>())
        particles->Play();
}

void InterfaceParticleWidget::Setup(const ListRef&) {
    ObserveCondition<&InterfaceParticleWidget::OnConditionalUpdated>(conditionDataKey);
}

void InterfaceParticleWidget::Describe(Fields<InterfaceParticleWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("condition", &InterfaceParticleWidget::conditionDataKey)
        .Add("effect", &InterfaceParticleWidget::assetAddress)
        .Add("playOnEnable", &InterfaceParticleWidget::playOnEnable);
}

void InterfaceParticleWidget::OnConditionalUpdated() {
    if (!IsConditionMet())
        return RemoveInstance(); // If the effect is still loading, `OnInstantiated` tests the condition again.
    if (effectInstance || isLoading)
        return;
    // Must be set before the call: if the callback ran at once, setting it afterwards would leave
    // it true and block later requests.
    isLoading = true;
    AssetManager::Instantiate(assetAddress, /*releaseOnDestroy=*/true, {this, &InterfaceParticleWidget::OnInstantiated},
                              &Node());
}

void InterfaceParticleWidget::OnInstantiated(Handle<SceneNode> effect) {
    isLoading = false;
    effectInstance = std::move(effect);
    // The condition may have changed during loading. If it went from true to false and back to
    // true, the one requested effect is kept.
    if (!effectInstance || IsDestroyed() || !IsConditionMet())
        RemoveInstance();
    else if (playOnEnable)
        effectInstance->AddComponent<PlayParticlesOnEnable>();
}

void InterfaceParticleWidget::RemoveInstance() {
    // Clears the member before destroying the node, so the next true condition can request a new
    // effect.
    if (const Handle<SceneNode> removed = std::exchange(effectInstance, nullptr))
        removed->Destroy();
}

} // namespace Nuvo
