#pragma once

#include "engine/canvas/grayscale_effect.h"
#include "ui/effects/vertex_effect.h"

namespace Nuvo {

/// Colours a button with a vertical gradient from `faceTop` to `faceBottom`, and can turn it grey. The colours of the
/// base and the border have no effect, because the engine has no shaders.
///
///     <ButtonMeshEffect faceTop="#60A5FA" faceBottom="#2563EB"/>
class ButtonMeshEffect : public VertexEffect, public IGrayscaleEffect {
public:
    // In the next three functions, `colors` contains the top colour and, if it differs, the bottom colour. An empty
    // list changes nothing. `darkenAmount` is a factor for the brightness of both.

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
