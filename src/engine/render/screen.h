#pragma once

#include "engine/math/rect.h"

namespace Engine {

class SceneNode;

/// The area on which the game draws, in pixels from the bottom left. The window sets its size, which is `designSize` by
/// default.
class Screen {
public:
    static constexpr Vector2Int designSize{750, 1334};

    static Vector2Int Size();
    static int Width() { return Size().x; }
    static int Height() { return Size().y; }
    /// Sets the size, and makes the whole screen the safe area.
    static void SetSize(Vector2Int size);

    /// Returns the part of the screen that isn't covered by a notch or a gesture bar.
    static Rect SafeArea();
    static void SetSafeArea(Rect area);

    /// Returns how many pixels count as one inch. This depends on the height of the screen, so that sizes in inches
    /// also fit if the game runs in a large window.
    static float Dpi();

    /// Makes sure that the screen is drawn again. Call this after a visible change that doesn't affect the scene tree,
    /// such as a new colour.
    static void Invalidate();
    /// Returns a number that changes whenever the screen may look different.
    static uint64_t PictureVersion();
    /// Returns a number that changes whenever `node`, or anything beneath it, may look different. Movements of the
    /// node's parents don't count.
    static uint64_t PictureVersionOf(const SceneNode& node);
};

} // namespace Engine
