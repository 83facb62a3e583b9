#pragma once

#include "engine/math/rect.h"

namespace Engine {
class RectTransform;
class SceneNode;
} // namespace Engine

namespace Nuvo {

class PlatformUtility {
public:
    /// Returns the height of the on-screen keyboard in pixels, or 0 while there is none. If `includeInput` is true,
    /// this includes the keyboard's own text field.
    static int GetKeyboardHeight(bool includeInput);
    /// Does the same as `GetKeyboardHeight`, but in the units of `rect`, which must be as high as the screen.
    static int GetRelativeKeyboardHeight(const RectTransform& rect, bool includeInput);

    /// Returns a size with the width of `Screen::designSize` and the aspect ratio of the screen. If neither `node` nor
    /// a node above it has a `CanvasScaler`, returns the real size of the screen, and logs a warning if `warning` is
    /// true.
    static Vector2 GetReferenceScreenSize(const SceneNode& node, bool warning = true);
};

/// The part of the screen that isn't covered by a notch. This is the whole screen, because Android itself keeps the
/// game away from notches.
class SafeArea {
public:
    /// Returns the area of the whole screen, in pixels.
    static Rect GetSafeArea();
};

/// The functions of this class do nothing, because the game doesn't change the status bar on Android.
class StatusBar {
public:
    static void Show(bool /*isShow*/) {}
    static void BarStyle(int /*style*/) {}
    static void BarAnim(int /*anim*/) {}
};

/// Says whether this build was installed with TestFlight, the service for beta tests on iOS. On Android, this is never
/// so.
class TestFlight {
public:
    static bool IsTestFlight() { return false; }
};

} // namespace Nuvo
