#pragma once

#include "engine/math/rect.h"

namespace Engine {

class SceneNode;

/// What is drawn to, in pixels from the bottom left. The window sets it; without one, and again
/// after a shutdown, it has the size that screens are designed for.
class Screen {
public:
    static constexpr Vector2Int designSize{750, 1334};

    static Vector2Int Size();
    static int Width() { return Size().x; }
    static int Height() { return Size().y; }
    /// Makes all of it safe.
    static void SetSize(Vector2Int size);

    /// The part that no notch or gesture bar covers.
    static Rect SafeArea();
    static void SetSafeArea(Rect area);

    /// Pixels to an inch of the phone that the screen stands for.
    static float Dpi();

    /// Says that the picture changed in a way that the scene tree does not show, such as a colour.
    static void Invalidate();
    /// Stays the same for as long as the picture does.
    static uint64_t Version();
    /// The same for what lies within `node`, as seen from there.
    static uint64_t VersionOf(const SceneNode& node);
};

} // namespace Engine
