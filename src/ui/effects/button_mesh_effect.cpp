/*
 * Stores three pairs of colours and writes a vertical blend of each pair into every vertex. The
 * setters for the pairs share `SetRamp`, which marks the vertices as dirty, so that `ModifyVertex`
 * can apply the new colours. The face goes into the vertex colour, while the border, the base and
 * the grey amount travel in the normal and the tangent.
 */
#include "ui/effects/button_mesh_effect.h"

#include "foundation/ui/color_extension.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Nuvo {
namespace {

Color32 MixBytes(Color32 from, Color32 to, float t) {
    // The bytes are blended as floats and then cast back. For example, 100 and 200 at a `t` of
    // 0.25 give 125.
    const auto mix = [t](float a, float b) { return SaturatingCast<uint8_t>(Lerp(a, b, t)); };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

} // namespace

void ButtonMeshEffect::SetFaceColors(const std::vector<Color32>& colors, float darkenAmount) {
    // `SetRamp` works with `Color`, so the byte colours are converted first.
    std::vector<Color> converted;
    std::ranges::transform(colors, std::back_inserter(converted), &Color32::ToColor);
    SetRamp(faceColorTop, faceColorBottom, converted, darkenAmount);
}

void ButtonMeshEffect::SetBaseColors(const std::vector<Color>& colors, float darkenAmount) {
    SetRamp(baseColorTop, baseColorBottom, colors, darkenAmount);
}

void ButtonMeshEffect::SetBorderColors(const std::vector<Color>& colors, float darkenAmount) {
    SetRamp(borderColorTop, borderColorBottom, colors, darkenAmount);
}

void ButtonMeshEffect::SetGrayscale(float amount) {
    // An amount of 1.5 is stored as 1, and -1 as 0.
    grayscale = Clamp01(amount);
    SetDirty();
}

void ButtonMeshEffect::SetRamp(Color& top, Color& bottom, const std::vector<Color>& colors, float darkenAmount) {
    if (colors.empty())
        return;
    top = ColorExtension::AdjustValue(colors[0], darkenAmount);
    // A single colour gives an even fill, as the bottom copies the top, which is already adjusted.
    // Colours after the second are ignored.
    bottom = colors.size() > 1 ? ColorExtension::AdjustValue(colors[1], darkenAmount) : top;
    SetDirty();
}

void ButtonMeshEffect::ModifyVertex(Vertex& vertex, const Rect& bounds) const {
    // The player only sees the face. The colours of the border and the base are for a shader that this client doesn't
    // have.
    const float height = PositionWithin(bounds, vertex).y;
    // The bottom colour comes first, because a `height` of 0 selects the first argument and 1 the
    // second.
    const Color border = Color::Lerp(borderColorBottom, borderColorTop, height);
    const Color base = Color::Lerp(baseColorBottom, baseColorTop, height);
    // A vertex has this colour in bytes, and the other two in fractions.
    vertex.color = MixBytes(Color32::From(faceColorBottom), Color32::From(faceColorTop), height);
    // A normal has room for three numbers, so the border's alpha is dropped.
    vertex.normal = {border.r, border.g, border.b};
    // The fourth number holds `grayscale` in place of the base's alpha.
    vertex.tangent = {base.r, base.g, base.b, grayscale};
}

void ButtonMeshEffect::Describe(Fields<ButtonMeshEffect>& fields) {
    fields.Add("faceTop", &ButtonMeshEffect::faceColorTop)
        .Add("faceBottom", &ButtonMeshEffect::faceColorBottom)
        .Add("baseTop", &ButtonMeshEffect::baseColorTop)
        .Add("baseBottom", &ButtonMeshEffect::baseColorBottom)
        .Add("borderTop", &ButtonMeshEffect::borderColorTop)
        .Add("borderBottom", &ButtonMeshEffect::borderColorBottom)
        .Add("grayscale", &ButtonMeshEffect::grayscale);
}

} // namespace Nuvo
