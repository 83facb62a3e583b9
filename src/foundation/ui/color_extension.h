#pragma once

#include "engine/math/color.h"

namespace Nuvo {

class ColorExtension {
public:
    /// Eight lower-case digits without a "#", as in "ff0000ff".
    static std::string ToHex(Color color);
    static Color ChangeAlpha(Color color, float alpha) { return color.WithAlpha(alpha); }
    static Color ToGreyscale(Color color, float multiplier = 1);

    /// Scales the brightness, keeping hue and saturation. Any multiplier but 1 also makes it opaque.
    static Color AdjustValue(Color color, float multiplier);
    static Color32 AdjustValue(Color32 color, float multiplier);

    /// From 0xRRGGBB; the top byte is ignored.
    static Color CreateFromRGBInt(int32_t rgb);
};

} // namespace Nuvo
