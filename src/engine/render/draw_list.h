#pragma once

#include "engine/math/affine.h"
#include "engine/render/mesh_builder.h"

namespace Engine {

class RenderTexture;

/// How a mesh reaches the target.
struct DrawStyle {
    bool operator==(const DrawStyle&) const = default;

    /// To the camera's space, and from there as `Camera::ViewToScreen` does.
    Affine toView;
    Affine viewToScreen{Vector3::Right(), Vector3::Up(), {}, Vector3::Forward()};
    float near = -INFINITY;
    float far = INFINITY;
    /// In pixels from the bottom left.
    Rect clip;
    /// Rounds positions to whole pixels, which keeps text and edges sharp.
    bool snapsToPixels = false;

    Color tint = Color::White();
    float grayscale = 0;
    Vector2 uvOffset = {};
};

/// Its position and texture coordinates count from the top left, and the latter stay within 0 to 1.
struct DrawVertex {
    Vector2 position;
    Color32 color;
    Vector2 uv;
};

/// Triangles that one call can draw.
struct DrawBatch {
    struct State {
        bool operator==(const State&) const = default;

        Ref<Texture> texture;
        /// The multiple of its size at which a scalable texture is wanted.
        float textureScale = 1;
        bool isGray = false;
        /// In whole pixels from the top left.
        Rect scissor;
    };

    State state;
    size_t firstVertex = 0;
    size_t vertexCount = 0;
};

/// Flat triangles for one target, three vertices each, in the order of drawing.
class DrawList {
public:
    /// A null target is the screen. Any other starts out transparent, but `backdrop` tints its soft edges.
    explicit DrawList(Ref<RenderTexture> target, Color backdrop = Color::Black());

    const Ref<RenderTexture>& Target() const { return target; }
    Color Backdrop() const { return backdrop; }
    Rect Area() const { return Rect::FromMinMax({}, size); }
    const std::vector<DrawVertex>& Vertices() const { return vertices; }
    const std::vector<DrawBatch>& Batches() const { return batches; }

    void Add(const MeshBuilder& mesh, const DrawStyle& style);
    /// What was drawn for a target of the same size.
    void Add(const DrawList& other);

private:
    void AddBatch(const Ref<Texture>& texture, size_t firstVertex, const DrawStyle& style);

    Ref<RenderTexture> target;
    Color backdrop;
    Vector2 size;
    std::vector<DrawVertex> vertices;
    std::vector<DrawBatch> batches;
};

} // namespace Engine
