#include "ui/widgets/display/interface_particle_widget.h"

#include "engine/particles/interface_particles.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

namespace Nuvo {

void InterfaceParticleWidget::PlayParticlesOnEnable::OnEnable() {
    if (const auto particles = GetComponent<InterfaceParticles>())
        particles->Play();
}

void InterfaceParticleWidget::Setup(const ValueList&) {
    ObserveCondition<&InterfaceParticleWidget::OnConditionalUpdated>(conditionDataKey);
}

void InterfaceParticleWidget::Describe(Fields<InterfaceParticleWidget>& fields) {
    fields.Inherit<Widget>()
        .Add("condition", &InterfaceParticleWidget::conditionDataKey)
        .Add("effect", &InterfaceParticleWidget::assetAddress)
        .Add("playOnEnable", &InterfaceParticleWidget::playOnEnable);
}

void InterfaceParticleWidget::OnConditionalUpdated() {
    if (!IsWanted())
        RemoveInstance();
    else if (!instance && !std::exchange(isLoading, true))
        AssetManager::Instantiate(assetAddress, true, {this, &InterfaceParticleWidget::OnInstantiated}, &Node());
}

void InterfaceParticleWidget::OnInstantiated(Handle<SceneNode> effect) {
    isLoading = false;
    instance = std::move(effect);
    if (!instance || IsDestroyed() || !IsWanted())
        RemoveInstance();
    else if (playOnEnable)
        instance->AddComponent<PlayParticlesOnEnable>();
}

void InterfaceParticleWidget::RemoveInstance() {
    if (const Handle<SceneNode> shown = std::exchange(instance, nullptr))
        shown->Destroy();
}

} // namespace Nuvo
