/*
 * Draws the particle system of the same node with quads turned towards the camera, and invalidates
 * the picture while there are particles.
 */
#include "engine/particles/particle_renderer.h"

#include "engine/camera/camera.h"
#include "engine/particles/particle_system.h"

namespace Engine {

void ParticleRenderer::FillMesh(MeshBuilder& mesh, const Camera& camera) {
    const Handle<ParticleSystem> system = GetComponent<ParticleSystem>();
    if (!system)
        return;
    // Undoes the rotation of the node before applying that of the camera, so the quads keep facing
    // the camera when the node itself is rotated.
    const Quaternion facing = Node().Rotation().Inverse() * camera.Node().Rotation();
    system->AddQuads(mesh, Affine(), facing * Vector3::Right(), facing * Vector3::Up(), Color::White());
}

void ParticleRenderer::OnLateUpdate() {
    const Handle<ParticleSystem> system = GetComponent<ParticleSystem>();
    const bool hasParticles = system && system->ParticleCount() > 0;
    // The picture also changes when the last particle has disappeared.
    const bool hadAny = std::exchange(hadParticles, hasParticles);
    if (hadAny || hasParticles)
        InvalidatePicture();
}

} // namespace Engine
