#pragma once

#include "engine/math/color.h"

#include <vector>

namespace Engine {

/// Colours along a line from 0 to 1. In data files, it is a list of colours. They are spread evenly, as in "#FFF,
/// #FFF0", or each has its position in front of it, as in "0 #F00, 0.2 #FF0, 1 #00F".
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

    /// Both lists of keys are sorted by time. The alpha of the colour keys is ignored.
    std::vector<ColorKey> colorKeys{{Color::White(), 0}, {Color::White(), 1}};
    std::vector<AlphaKey> alphaKeys{{1, 0}, {1, 1}};

    /// Returns the colour at a position. Before the first key and after the last one, the colour is constant.
    Color Evaluate(float time) const;

    bool operator==(const Gradient&) const = default;
    static void Describe(Fields<Gradient>& fields);
};

} // namespace Engine
