#pragma once

#include "engine/math/affine.h"
#include "engine/render/mesh_builder.h"

namespace Engine {

class RenderTexture;

/// How a mesh is drawn: its transformation, its visible part and its colours.
struct DrawStyle {
    bool operator==(const DrawStyle&) const = default;

    /// `toView` converts the positions of the mesh to the space of the camera. `viewToScreen` converts them from there
    /// to the screen, like `Camera::ViewToScreen`.
    Affine toView;
    Affine viewToScreen{Vector3::Right(), Vector3::Up(), {}, Vector3::Forward()};
    float near = -INFINITY;
    float far = INFINITY;
    /// The area to which drawing is limited, in pixels from the bottom left.
    Rect clip;
    /// Whether positions are rounded to whole pixels, which keeps text and edges sharp.
    bool snapsToPixels = false;

    Color tint = Color::White();
    float grayscale = 0;
    Vector2 uvOffset = {};
};

/// A vertex on the screen or on a render texture. `position` is in pixels, and `uv` is between 0 and 1. Both are
/// measured from the top left.
struct DrawVertex {
    Vector2 position;
    Color32 color;
    Vector2 uv;
};

/// Triangles that can be drawn at once, because they have the same texture and settings.
struct DrawBatch {
    struct State {
        bool operator==(const State&) const = default;

        Ref<Texture> texture;
        /// The scale at which the texture should be rasterised, if this happens on demand.
        float textureScale = 1;
        bool isGray = false;
        /// The area to which drawing is limited, in whole pixels from the top left.
        Rect scissor;
    };

    State state;
    size_t firstVertex = 0;
    size_t vertexCount = 0;
};

/// The two-dimensional triangles to draw on the screen or on a render texture, in their order. Each has three vertices
/// of its own.
class DrawList {
public:
    /// Creates an empty list for a render texture, or for the screen if `target` is null. `backdrop` is the colour of
    /// the pixels on which nothing is drawn. In a render texture, these pixels are fully transparent. But without a
    /// graphics card, half-transparent edges are still mixed with their colour.
    explicit DrawList(Ref<RenderTexture> target, Color backdrop = Color::Black());

    const Ref<RenderTexture>& Target() const { return target; }
    Color Backdrop() const { return backdrop; }
    Rect Area() const { return Rect::FromMinMax({}, size); }
    const std::vector<DrawVertex>& Vertices() const { return vertices; }
    const std::vector<DrawBatch>& Batches() const { return batches; }

    void Add(const MeshBuilder& mesh, const DrawStyle& style);
    /// Appends a list that was made for a target of the same size.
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
