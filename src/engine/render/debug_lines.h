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

/// Lines in the world for a developer's eyes. Base cameras draw them while `isShown` is set.
class DebugLines {
public:
    /// It lasts for `seconds`, and at least for this frame.
    static void Draw(Vector3 from, Vector3 to, Color color = Color::White(), float seconds = 0);
    static std::vector<DebugLine> Current();

    static inline bool isShown = false;
};

} // namespace Engine
