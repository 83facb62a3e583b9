#pragma once

#include "engine/render/renderer.h"

namespace Engine {

/// A rectangle around its node, in a colour or its material's texture: upright in the xy plane, or
/// flat on the xz plane.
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
