#pragma once

#include "engine/math/color.h"

#include <vector>

namespace Engine {

/// Colours along a line from 0 to 1. In data, colours that are spread evenly or each follow their
/// place: "#FFF, #FFF0", or "0 #F00, 0.2 #FF0, 1 #00F".
struct Gradient {
    struct ColorKey {
        Color color;
        float time = 0;

        bool operator==(const ColorKey&) const = default;
        static void Describe(Fields<ColorKey>& fields);
    };

    struct AlphaKey {
        float alpha = 1;
        float time = 0;

        bool operator==(const AlphaKey&) const = default;
        static void Describe(Fields<AlphaKey>& fields);
    };

    /// Both in order of time. The alpha of a colour key is not used.
    std::vector<ColorKey> colorKeys{{Color::White(), 0}, {Color::White(), 1}};
    std::vector<AlphaKey> alphaKeys{{1, 0}, {1, 1}};

    /// Level beyond the first and last keys.
    Color Evaluate(float time) const;

    bool operator==(const Gradient&) const = default;
    static void Describe(Fields<Gradient>& fields);
};

} // namespace Engine
