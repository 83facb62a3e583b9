#pragma once

#include "engine/math/vector.h"

#include <string>
#include <vector>

namespace Engine {

/// `Hovering` is the mouse with its button up.
enum class PointerPhase { Hovering, Began, Moved, Stationary, Ended, Cancelled };

/// The mouse or a finger during one frame, in screen pixels from the bottom left.
struct Pointer {
    static constexpr int mouseId = -1;

    bool IsDown() const {
        return phase == PointerPhase::Began || phase == PointerPhase::Moved || phase == PointerPhase::Stationary;
    }

    int id = mouseId;
    PointerPhase phase = PointerPhase::Hovering;
    Vector2 position;
    /// Since the frame before.
    Vector2 delta;
};

/// `Escape` is also the device's back key. The letters are those of the editing shortcuts.
enum class Key { None, Escape, Enter, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, A, C, V, X };

/// A key that went down or repeated, or else text that was typed.
struct Keystroke {
    Key key = Key::None;
    bool shift = false;
    bool control = false;
    /// The key was held.
    bool isRepeat = false;
    std::string text = {};
};

/// What the player does. The window, or a test, feeds it at any time; it shows from the next frame
/// and stands still during one. A pointer goes down or up at most once a frame, so the quickest tap
/// still takes two.
class Input {
public:
    /// The mouse once it was seen, and each finger up to the frame in which it ends.
    static const std::vector<Pointer>& Pointers();
    /// Where a pointer was last seen.
    static Vector2 PointerPosition();
    /// In notches; y is positive away from the player.
    static Vector2 Wheel();
    /// This frame's, in order.
    static const std::vector<Keystroke>& Keystrokes();
    /// Not for a key that is merely held.
    static bool WasPressed(Key key);
    /// The text that an input method is still composing.
    static const std::string& Composition();

    static const std::string& Clipboard();
    static void SetClipboard(std::string text);

    /// Whether a field wants typed text, which is when input methods and on-screen keyboards show.
    static bool IsTyping();
    static void SetTyping(bool typing);

    static void FeedPress(Vector2 position, int id = Pointer::mouseId);
    static void FeedMove(Vector2 position, int id = Pointer::mouseId);
    static void FeedRelease(Vector2 position, int id = Pointer::mouseId);
    /// Ends every press without a click, as when the window is minimised.
    static void FeedCancel();
    static void FeedWheel(Vector2 notches);
    static void FeedKey(Key key, bool shift = false, bool control = false, bool isRepeat = false);
    /// Ends the composition too.
    static void FeedText(std::string text);
    static void FeedComposition(std::string text);

private:
    friend class FrameLoop;

    static void BeginFrame();
    static void Reset();
};

} // namespace Engine
