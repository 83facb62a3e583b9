#pragma once

#include "engine/render/renderer.h"

namespace Engine {

/// Draws the particle system of its node in the world. All particles face the camera.
class ParticleRenderer final : public Renderer {
public:
    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;

private:
    void OnLateUpdate() override;

    bool hadParticles = false;
};

} // namespace Engine
