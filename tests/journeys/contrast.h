#pragma once

#include "runtime/namespaces.h"

#include <string>
#include <vector>

namespace Pellory {

/// How well a text on the screen can be told from what it stands on.
struct Contrast {
    /// Of every text that can be seen and used.
    static std::vector<Contrast> Measure();

    /// What weak eyes need: the smaller, the more.
    bool IsEnough() const { return ratio >= (fontSize < 24 ? 4.5f : 3); }

    std::string text;
    /// Before it shrinks to fit, as a longer language may make it do.
    float fontSize;
    /// Of the lighter luminance to the darker one, from 1 to 21.
    float ratio;
};

} // namespace Pellory
