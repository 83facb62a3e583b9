#pragma once

#include "engine/math/rect.h"

namespace Engine {
class RectTransform;
class SceneNode;
} // namespace Engine

namespace Nuvo {

class PlatformUtility {
public:
    /// In screen pixels, with or without the keyboard's own text field; 0 while none is shown.
    static int GetKeyboardHeight(bool includeInput);
    /// The same in the units of `rect`, which spans the screen's height.
    static int GetRelativeKeyboardHeight(const RectTransform& rect, bool includeInput);

    /// The width that the canvas above `node` is designed for, with the screen's aspect ratio.
    static Vector2 GetReferenceScreenSize(const SceneNode& node, bool warning = true);
};

/// Android keeps the game clear of notches itself.
class SafeArea {
public:
    /// The whole screen, in pixels.
    static Rect GetSafeArea();
};

/// On Android the game has no say over the status bar.
class StatusBar {
public:
    static void Show(bool /*isShow*/) {}
    static void BarStyle(int /*style*/) {}
    static void BarAnim(int /*anim*/) {}
};

/// Android has no such beta builds.
class TestFlight {
public:
    static bool IsTestFlight() { return false; }
};

} // namespace Nuvo
