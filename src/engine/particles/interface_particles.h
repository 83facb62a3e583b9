#pragma once

#include "engine/canvas/graphic.h"

namespace Engine {

/// Draws the particle systems at and beneath its node on a canvas, sorted and masked like any graphic.
class InterfaceParticles final : public Graphic {
public:
    InterfaceParticles();

    /// Starts every one of them afresh.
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
