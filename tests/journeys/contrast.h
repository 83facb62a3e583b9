#pragma once

#include "runtime/namespaces.h"

#include <string>
#include <vector>

namespace Pellory {

/// The contrast between a text on the screen and its background.
struct Contrast {
    /// Measures the contrast of the visible texts. Leaves out texts on disabled controls, and texts in translucent
    /// groups, which may be fading in or out.
    static std::vector<Contrast> Measure();

    /// Whether people with poor eyesight can read the text. A small text needs more contrast than a large one.
    bool IsEnough() const { return ratio >= (fontSize < 24 ? 4.5f : 3); }

    std::string text;
    /// The font size that the label was given. A text that doesn't fit, for example in another language, may be drawn
    /// smaller.
    float fontSize;
    /// The ratio between the lighter and the darker luminance, from 1 to 21.
    float ratio;
};

} // namespace Pellory
