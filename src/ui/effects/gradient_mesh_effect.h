#pragma once

#include "engine/canvas/mesh_effect.h"
#include "engine/math/gradient.h"

namespace Nuvo {

/// The shape of a gradient. `Radial` and `Diamond` spread from the middle of the graphic. Use `Diamond` only if the
/// graphic's pivot is in the middle. Otherwise, the gradient is off-centre.
NAMED_ENUM(GradientType, Horizontal, Vertical, Radial, Diamond);
/// How the colour of the gradient is combined with the vertex's own colour.
NAMED_ENUM(GradientBlend, Override, Add, Multiply);

/// Colours a graphic with a gradient.
///
///     <GradientMeshEffect type="vertical" gradient="#2563EB, #60A5FA"/>
class GradientMeshEffect : public MeshEffect {
public:
    GradientType Type() const { return gradientType; }
    void SetType(GradientType value) { Change(gradientType, value); }
    GradientBlend BlendMode() const { return blendMode; }
    void SetBlendMode(GradientBlend value) { Change(blendMode, value); }
    /// Whether the effect adds vertices, so that the gradient is drawn exactly. For the types `Radial` and `Diamond`,
    /// it then replaces the graphic's whole mesh.
    bool ModifiesVertices() const { return addsVertices; }
    void SetModifyVertices(bool value) { Change(addsVertices, value); }
    /// Shifts the gradient along the graphic. The range is from -1 to 1.
    float Offset() const { return offset; }
    void SetOffset(float value);
    /// The factor by which the gradient is enlarged, from 0.1 to 10. At 2, only the middle half of a horizontal or
    /// vertical gradient is visible.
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

    /// The part of a horizontal or vertical gradient that covers the graphic. The whole gradient goes from 0 to 1.
    struct GradientPart {
        float start;
        float end;
    };

    GradientPart FindVisibleGradient() const;
    /// Returns the positions inside `bounds`, along an axis, where the gradient has colour or alpha keys. They are in
    /// ascending order. Leaves out a position that is very close to the one before.
    std::vector<float> FindStops(const GradientPart& visible, const Rect& bounds, int axis) const;
    /// Returns the fraction of a horizontal or vertical gradient that is visible in one unit of length, if the graphic
    /// is `extent` units long. For example, 0.01 means that the whole gradient is 100 units long.
    float VisibleGradientPerUnit(float extent) const { return extent == 0 ? 0 : 1 / extent / zoom; }
    void Paint(Vertex& vertex, float time) const;
    Color BlendColor(Color vertexColor, Color gradientColor) const;

    GradientType gradientType = GradientType::Horizontal;
    GradientBlend blendMode = GradientBlend::Multiply;
    bool addsVertices = true;
    float offset = 0;
    float zoom = 1;
    Gradient effectGradient{.colorKeys = {{Color::Black(), 0}, {Color::White(), 1}}};
};

} // namespace Nuvo
