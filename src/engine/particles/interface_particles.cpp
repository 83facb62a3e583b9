#include "engine/particles/interface_particles.h"

#include "engine/particles/particle_system.h"
#include "runtime/fields.h"

#include <algorithm>

namespace Engine {

InterfaceParticles::InterfaceParticles() {
    SetRaycastTarget(false);
}

void InterfaceParticles::Play() {
    for (const Handle<ParticleSystem>& system : Node().GetComponentsInChildren<ParticleSystem>()) {
        system->Stop(false);
        system->Clear(false);
        system->Play(false);
    }
}

void InterfaceParticles::Stop() {
    for (const Handle<ParticleSystem>& system : Node().GetComponentsInChildren<ParticleSystem>())
        system->Stop(false);
}

void InterfaceParticles::Describe(Fields<InterfaceParticles>& fields) {
    fields.Inherit<Graphic>();
}

void InterfaceParticles::FillMesh(MeshBuilder& mesh) {
    const Affine toLocal = Node().WorldToLocal();
    for (const Handle<ParticleSystem>& system : Node().GetComponentsInChildren<ParticleSystem>())
        system->AddQuads(mesh, toLocal * system->Node().LocalToWorld(), Vector3::Right(), Vector3::Up(), GetColor());
}

void InterfaceParticles::OnLateUpdate() {
    const bool hasParticles = std::ranges::any_of(Node().GetComponentsInChildren<ParticleSystem>(),
                                                  [](const auto& system) { return system->ParticleCount() > 0; });
    if (std::exchange(hadParticles, hasParticles) || hasParticles)
        SetVerticesDirty();
}

} // namespace Engine
