#pragma once

#include "engine/math/vector.h"

#include <string>
#include <vector>

namespace Engine {

/// `Hovering` is only for the mouse, while its button isn't pressed.
enum class PointerPhase { Hovering, Began, Moved, Stationary, Ended, Cancelled };

/// The state of the mouse or a finger in one frame. Its position is in screen pixels, from the bottom left.
struct Pointer {
    static constexpr int mouseId = -1;

    bool IsDown() const {
        return phase == PointerPhase::Began || phase == PointerPhase::Moved || phase == PointerPhase::Stationary;
    }

    int id = mouseId;
    PointerPhase phase = PointerPhase::Hovering;
    Vector2 position;
    /// The movement since the previous frame.
    Vector2 delta;
};

/// `Escape` is also the back key of a phone. The letters are only for shortcuts, such as copying.
enum class Key { None, Escape, Enter, Tab, Backspace, Delete, Left, Right, Up, Down, Home, End, A, C, V, X };

/// A key that was pressed or that repeats, or a piece of typed text. For text, `key` is `None`.
struct Keystroke {
    Key key = Key::None;
    bool shift = false;
    bool control = false;
    /// Whether the key repeats because the player holds it.
    bool isRepeat = false;
    std::string text = {};
};

/// The player's input in the current frame. Input that is passed to the functions `Feed...` takes effect in a later
/// frame. A tap takes at least two frames: one for the press, and one for the release.
class Input {
public:
    /// Returns the mouse, if it was ever used, and all fingers on the screen, including those that were lifted in this
    /// frame.
    static const std::vector<Pointer>& Pointers();
    /// Returns the last position of the mouse or a finger, whichever was used last.
    static Vector2 PointerPosition();
    /// Returns how far the wheel was turned in this frame, in notches. y is positive if the player has turned it away
    /// from themselves.
    static Vector2 Wheel();
    /// Returns the keys and the typed text of this frame, in their order.
    static const std::vector<Keystroke>& Keystrokes();
    /// Whether the key was pressed in this frame. The repetitions of a held key don't count.
    static bool WasPressed(Key key);
    /// Returns the text that an input method is composing and has not entered yet.
    static const std::string& Composition();

    static const std::string& Clipboard();
    static void SetClipboard(std::string text);

    /// Whether the player is editing a text. Only then are input methods and on-screen keyboards shown.
    static bool IsTyping();
    static void SetTyping(bool typing);

    static void FeedPress(Vector2 position, int id = Pointer::mouseId);
    static void FeedMove(Vector2 position, int id = Pointer::mouseId);
    static void FeedRelease(Vector2 position, int id = Pointer::mouseId);
    /// Ends all presses without a click, for example when the window is minimised.
    static void CancelPresses();
    static void FeedWheel(Vector2 notches);
    static void FeedKey(Key key, bool shift = false, bool control = false, bool isRepeat = false);
    /// Adds typed text. If an input method was composing characters, this ends the composition.
    static void FeedText(std::string text);
    static void FeedComposition(std::string text);

private:
    friend class FrameLoop;

    static void BeginFrame();
    static void Reset();
};

} // namespace Engine
