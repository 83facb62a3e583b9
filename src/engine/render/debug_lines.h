#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"

#include <vector>

namespace Engine {

struct DebugLine {
    Vector3 from;
    Vector3 to;
    Color color;
};

/// Draws lines in the world that help developers. They are only visible while `isShown` is true.
class DebugLines {
public:
    /// Shows a line for a number of seconds, and at least for the current frame.
    static void Draw(Vector3 from, Vector3 to, Color color = Color::White(), float seconds = 0);
    static std::vector<DebugLine> Current();

    static inline bool isShown = false;
};

} // namespace Engine
