#pragma once

#include "engine/canvas/graphic.h"

namespace Engine {

/// Draws the particle systems of its node, and of the nodes beneath it, on a canvas. They are sorted and masked like
/// any other graphic.
class InterfaceParticles final : public Graphic {
public:
    InterfaceParticles();

    /// Removes all particles and starts each particle system from the beginning.
    void Play();
    void Stop();

    static void Describe(Fields<InterfaceParticles>& fields);

protected:
    void FillMesh(MeshBuilder& mesh) override;

private:
    void OnLateUpdate() override;

    bool hadParticles = false;
};

} // namespace Engine
