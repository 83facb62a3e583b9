#pragma once

#include "engine/render/renderer.h"

namespace Engine {

/// Draws a line through several points in the world. The line has a width, and always faces the camera.
class LineRenderer : public Renderer {
public:
    void SetPositions(std::vector<Vector3> value) { SetAndRedraw(positions, std::move(value)); }

    void FillMesh(MeshBuilder& mesh, const Camera& camera) override;

    /// Adds a straight line between two points in world space. It faces the camera.
    static void AddSegment(MeshBuilder& mesh, const Camera& camera, Vector3 from, Vector3 to, float width, Color color);

    static void Describe(Fields<LineRenderer>& fields);

private:
    std::vector<Vector3> positions = std::vector<Vector3>(2);
    float width = 0.1f;
    Color color = Color::White();
};

} // namespace Engine
