#pragma once

#include "engine/render/renderer.h"

namespace Engine {

/// Draws the particle system on its node in the world, with every particle facing the camera.
class ParticleRenderer final : public Renderer {
public:
    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;

private:
    void OnLateUpdate() override;

    bool hadParticles = false;
};

} // namespace Engine
