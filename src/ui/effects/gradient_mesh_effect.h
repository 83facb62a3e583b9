#pragma once

#include "engine/canvas/mesh_effect.h"
#include "engine/math/gradient.h"

namespace Nuvo {

/// `Radial` is an ellipse about the middle; `Diamond` goes by the distance from a point.
NAMED_ENUM(GradientType, Horizontal, Vertical, Radial, Diamond);
/// What the gradient does to a vertex's own colour.
NAMED_ENUM(GradientBlend, Override, Add, Multiply);

/// Lays a colour gradient across any graphic.
///
///     <GradientMeshEffect type="vertical" gradient="#2563EB, #60A5FA"/>
class GradientMeshEffect : public MeshEffect {
public:
    GradientType Type() const { return gradientType; }
    void SetType(GradientType value) { Change(gradientType, value); }
    GradientBlend BlendMode() const { return blendMode; }
    void SetBlendMode(GradientBlend value) { Change(blendMode, value); }
    /// Whether a linear gradient cuts the mesh at its keys, and the others turn it into a fan.
    bool ModifiesVertices() const { return modifyVertices; }
    void SetModifyVertices(bool value) { Change(modifyVertices, value); }
    /// From -1 to 1.
    float Offset() const { return offset; }
    void SetOffset(float value);
    /// From 0.1 to 10; at 2 the middle half of the gradient is shown.
    float Zoom() const { return zoom; }
    void SetZoom(float value);
    const Gradient& EffectGradient() const { return effectGradient; }
    void SetEffectGradient(Gradient value) { Change(effectGradient, std::move(value)); }

    void ModifyMesh(MeshBuilder& mesh) override;

    static void Describe(Fields<GradientMeshEffect>& fields);

private:
    template <class T>
    void Change(T& field, T value) {
        field = std::move(value);
        SetVerticesDirty();
    }

    void ApplyLinear(MeshBuilder& mesh, const Rect& bounds, int axis) const;
    void ApplyRadial(MeshBuilder& mesh, const Rect& bounds) const;
    void ApplyDiamond(MeshBuilder& mesh, const Rect& bounds) const;

    /// Where along an axis the keys fall, in rising order.
    std::vector<float> FindStops(float zoomOffset, const Rect& bounds, int axis) const;
    /// How much of the gradient a unit takes, when it spans `extent`.
    float RateOver(float extent) const { return extent == 0 ? 0 : 1 / extent / zoom; }
    void Paint(Vertex& vertex, float time) const;
    Color BlendColor(Color vertexColor, Color gradientColor) const;

    GradientType gradientType = GradientType::Horizontal;
    GradientBlend blendMode = GradientBlend::Multiply;
    bool modifyVertices = true;
    float offset = 0;
    float zoom = 1;
    Gradient effectGradient{.colorKeys = {{Color::Black(), 0}, {Color::White(), 1}}};
};

} // namespace Nuvo
