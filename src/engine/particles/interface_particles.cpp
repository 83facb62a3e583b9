/*
 * Draws the particles of several systems as one canvas graphic and controls their playback
 * together. Each late update checks for particles and requests a new mesh, which `FillMesh` then
 * fills from all the systems.
 */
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
        // `Play` ignores a system that is still emitting, so it must be stopped first for a real
        // restart. The children are excluded because the loop visits them itself.
        system->Stop(/*withChildren=*/false);
        system->Clear(/*withChildren=*/false);
        system->Play(/*withChildren=*/false);
    }
}

void InterfaceParticles::Stop() {
    for (const Handle<ParticleSystem>& system : Node().GetComponentsInChildren<ParticleSystem>())
        system->Stop(/*withChildren=*/false);
}

void InterfaceParticles::Describe(Fields<InterfaceParticles>& fields) {
    fields.Inherit<Graphic>();
}

void InterfaceParticles::FillMesh(MeshBuilder& mesh) {
    const Affine toLocal = Node().WorldToLocal();
    // The combined matrix leads from the space of each system through the world into the space of
    // this node. The fixed axes keep the quads flat in the canvas plane.
    for (const Handle<ParticleSystem>& system : Node().GetComponentsInChildren<ParticleSystem>())
        system->AddQuads(mesh, toLocal * system->Node().LocalToWorld(), Vector3::Right(), Vector3::Up(), GetColor());
}

void InterfaceParticles::OnLateUpdate() {
    const bool hasParticles = std::ranges::any_of(Node().GetComponentsInChildren<ParticleSystem>(),
                                                  [](const auto& system) { return system->ParticleCount() > 0; });
    // The mesh must also be rebuilt when the last particle has disappeared.
    const bool hadAny = std::exchange(hadParticles, hasParticles);
    if (hadAny || hasParticles)
        SetVerticesDirty();
}

} // namespace Engine
