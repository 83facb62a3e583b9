#pragma once

#include "engine/math/color.h"

namespace Nuvo {

class ColorExtension {
public:
    /// Returns the red, green, blue and alpha values as eight hexadecimal digits in lower case, as in "ff0000ff".
    static std::string ToHex(Color color);
    static Color ChangeAlpha(Color color, float alpha) { return color.WithAlpha(alpha); }
    static Color ToGreyscale(Color color, float multiplier = 1);

    /// Multiplies the brightness, without changing hue and saturation. If the multiplier is 1, returns the colour
    /// unchanged. Otherwise, the result is opaque.
    static Color AdjustValue(Color color, float multiplier);
    static Color32 AdjustValue(Color32 color, float multiplier);

    /// Converts a number of the form 0xRRGGBB. Its highest byte is ignored.
    static Color CreateFromRGBInt(int32_t rgb);
};

} // namespace Nuvo
