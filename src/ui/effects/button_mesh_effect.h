#pragma once

#include "engine/canvas/grayscale_effect.h"
#include "ui/effects/vertex_effect.h"

namespace Nuvo {

/// Three vertical colour ramps for a button. The face's replaces the vertices' colour; the border's
/// goes into the normal, and the base's with the grayscale amount into the tangent.
///
///     <ButtonMeshEffect faceTop="#60A5FA" faceBottom="#2563EB"/>
class ButtonMeshEffect : public VertexEffect, public IGrayscaleEffect {
public:
    // The top colour, then the bottom one if it differs; none changes nothing. `darkenAmount` scales their brightness.

    void SetFaceColors(const std::vector<Color32>& colors, float darkenAmount = 1);
    void SetBaseColors(const std::vector<Color>& colors, float darkenAmount = 1);
    void SetBorderColors(const std::vector<Color>& colors, float darkenAmount = 1);

    float GrayscaleAmount() const override { return IsEnabled() ? grayscale : 0; }
    void SetGrayscale(float amount);
    void SetDirty() { SetVerticesDirty(); }

    static void Describe(Fields<ButtonMeshEffect>& fields);

private:
    void ModifyVertex(Vertex& vertex, const Rect& bounds) const override;
    void SetRamp(Color& top, Color& bottom, const std::vector<Color>& colors, float darkenAmount);

    Color faceColorTop = Color::White();
    Color faceColorBottom = Color::White();
    Color baseColorTop = Color::White();
    Color baseColorBottom = Color::White();
    Color borderColorTop = Color::White();
    Color borderColorBottom = Color::White();
    float grayscale = 0;
};

} // namespace Nuvo
