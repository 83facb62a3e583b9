#include "foundation/ui/color_extension.h"

#include "runtime/format.h"
#include "runtime/numeric.h"

namespace Nuvo {

std::string ColorExtension::ToHex(Color color) {
    const Color32 bytes = Color32::From(color);
    return Format("{0:x2}{1:x2}{2:x2}{3:x2}", int{bytes.r}, int{bytes.g}, int{bytes.b}, int{bytes.a});
}

Color ColorExtension::ToGreyscale(Color color, float multiplier) {
    const float grey = color.Grayscale() * multiplier;
    return {grey, grey, grey, color.a};
}

Color ColorExtension::AdjustValue(Color color, float multiplier) {
    // Keeps the alpha. With any other multiplier, the result is opaque.
    if (multiplier == 1)
        return color;
    // The largest channel is the brightness. To change only the brightness, and not the hue and the saturation, all
    // channels are multiplied by the same factor.
    const float value = std::max({color.r, color.g, color.b});
    const Color adjusted = value > 0 ? color * (Clamp01(value * multiplier) / value) : Color::Black();
    return adjusted.WithAlpha(1);
}

Color32 ColorExtension::AdjustValue(Color32 color, float multiplier) {
    return Color32::From(AdjustValue(color.ToColor(), multiplier));
}

Color ColorExtension::CreateFromRGBInt(int32_t rgb) {
    const auto byteAt = [rgb](int shift) { return static_cast<uint8_t>(rgb >> shift); };
    return Color32{byteAt(16), byteAt(8), byteAt(0)}.ToColor();
}

} // namespace Nuvo
