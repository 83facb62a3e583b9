#pragma once

#include "engine/render/renderer.h"

namespace Engine {

/// Draws a rectangle around its node, with a colour and the texture of its material. The rectangle is in the node's xy
/// plane, or in its xz plane if `flat` is true.
class QuadRenderer : public Renderer {
public:
    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;
    std::optional<Bounds> LocalBounds() const override;

    static void Describe(Fields<QuadRenderer>& fields);

private:
    Vector2 size = Vector2::One();
    Color color = Color::White();
    bool flat = false;
};

} // namespace Engine
