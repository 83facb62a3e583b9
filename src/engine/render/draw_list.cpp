#include "engine/render/draw_list.h"

#include "engine/canvas/canvas_scaler.h"
#include "engine/render/render_texture.h"
#include "engine/render/screen.h"
#include "engine/render/triangle_projector.h"
#include "runtime/numeric.h"

namespace Engine {
namespace {

constexpr float maxRasterSide = 2046;

/// Returns the largest width or height at which a picture is rasterised, in pixels. A picture that is shown larger than
/// the screen gets blurred, because rasterising it at its full size would be slow.
float LargestRasterSide() {
    return std::min(maxRasterSide, std::max(Screen::Size().ToFloat().x, Screen::Size().ToFloat().y));
}

/// Returns the smallest scale at which a side of the triangle shows the picture, because a part of a sliced sprite can
/// be stretched in one direction. Ignores sides that show only a tiny part of the picture. Returns infinity if there
/// are no others.
float SmallestScaleIn(std::span<const DrawVertex> triangle, Vector2 textureSize) {
    const float tinyLength = std::max(textureSize.x, textureSize.y) / 32;
    float scale = INFINITY;
    for (size_t i = 0; i < 3; ++i) {
        const DrawVertex& from = triangle[i];
        const DrawVertex& to = triangle[(i + 1) % 3];
        const float texels = (to.uv - from.uv).Scaled(textureSize).Magnitude();
        const float pixels = Vector2::Distance(from.position, to.position);
        if (texels > tinyLength)
            scale = std::min(scale, pixels / texels);
    }
    return scale;
}

/// Returns the scale at which a picture must be rasterised to look sharp. It is measured on the first triangle that
/// shows more than a tiny part of the picture. In a sliced sprite, this is usually a corner, which isn't stretched.
///
/// The scale changes in steps, so that a growing picture isn't rasterised again in every frame. One of the steps is the
/// scale of the canvases, so a picture that is shown at its own size needn't be stretched, however large the window is.
float ScaleFor(const Texture& texture, std::span<const DrawVertex> triangles) {
    constexpr float stepsPerDoubling = 4;
    // Where positions are rounded to whole pixels, a picture can be a pixel larger than its own size.
    constexpr float roundingTolerance = 0.25f;
    constexpr float smallestScale = 0.125f;
    const Vector2 size = texture.Size().ToFloat();
    const float canvasScale = CanvasScaler::ScaleFor(Screen::Size().ToFloat());
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const float scale = SmallestScaleIn(triangles.subspan(i, 3), size);
        const bool showsOnlyTinyPart = scale == INFINITY;
        if (showsOnlyTinyPart)
            continue;
        const float steps = std::ceil(std::log2(scale / canvasScale) * stepsPerDoubling - roundingTolerance);
        return Clamp(canvasScale * std::exp2(steps / stepsPerDoubling), smallestScale,
                     LargestRasterSide() / std::max(size.x, size.y));
    }
    return 1;
}

} // namespace

DrawList::DrawList(Ref<RenderTexture> target, Color backdrop)
    : target(std::move(target)), backdrop(backdrop),
      size((this->target ? this->target->Size() : Screen::Size()).ToFloat()) {}

void DrawList::Add(const MeshBuilder& mesh, const DrawStyle& style) {
    if (mesh.Indices().empty() || style.tint.a <= 0)
        return;
    // The projector appends its triangles to `vertices`.
    TriangleProjector projector(mesh.Vertices(), style, /*targetHeight=*/size.y, vertices);
    const std::span<const MeshBuilder::Section> sections = mesh.Sections();
    const std::span<const int> indices = mesh.Indices();
    for (size_t i = 0; i < sections.size(); ++i) {
        const size_t firstVertex = vertices.size();
        const size_t nextSection = i + 1 < sections.size() ? sections[i + 1].firstIndex : SIZE_MAX;
        const size_t end = std::min(nextSection, indices.size());
        const bool isTextured = sections[i].texture != nullptr;
        for (size_t corner = sections[i].firstIndex; corner + 2 < end; corner += 3)
            projector.Add(indices[corner], indices[corner + 1], indices[corner + 2], isTextured);
        if (vertices.size() > firstVertex)
            AddBatch(sections[i].texture, firstVertex, style);
    }
}

void DrawList::Add(const DrawList& other) {
    for (const DrawBatch& batch : other.batches) {
        if (batches.empty() || batches.back().state != batch.state)
            batches.push_back({batch.state, vertices.size() + batch.firstVertex});
        batches.back().vertexCount += batch.vertexCount;
    }
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
}

void DrawList::AddBatch(const Ref<Texture>& texture, size_t firstVertex, const DrawStyle& style) {
    const Rect& clip = style.clip;
    // The projector has applied `grayscale` to the colours of the vertices, so only a texture must still be turned
    // gray. The scissor is measured from the top.
    DrawBatch::State state{.texture = texture,
                           .isGray = texture && style.grayscale >= 0.5f,
                           .scissor = Rect::FromMinMax({std::round(clip.x), std::round(size.y - clip.YMax())},
                                                       {std::round(clip.XMax()), std::round(size.y - clip.y)})};
    if (texture && texture->IsRasterisedOnDemand())
        state.textureScale = ScaleFor(*texture, std::span(vertices).subspan(firstVertex));
    if (batches.empty() || batches.back().state != state)
        batches.push_back({std::move(state), firstVertex});
    batches.back().vertexCount = vertices.size() - batches.back().firstVertex;
}

} // namespace Engine
