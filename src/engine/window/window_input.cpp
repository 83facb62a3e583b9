#include "engine/window/window_input.h"

#include "engine/input/input.h"
#include "engine/render/screen.h"

#include <SDL.h>

namespace Engine {
namespace {

/// The modifier keys of the last keyboard event that was handled. SDL's current state could already include later
/// events.
Uint16 modifiers = KMOD_NONE;

SDL_Keycode LatinCodeOf(const SDL_Keysym& keysym) {
    constexpr SDL_Keycode endOfLatin = 0x250;
    const bool isForeign = keysym.sym >= endOfLatin && !(keysym.sym & SDLK_SCANCODE_MASK);
    const bool isLetter = keysym.scancode >= SDL_SCANCODE_A && keysym.scancode <= SDL_SCANCODE_Z;
    return isForeign && isLetter ? keysym.scancode - SDL_SCANCODE_A + SDLK_a : keysym.sym;
}

/// Converts a position in the picture, given as fractions from the top left, into screen pixels from the bottom left.
Vector2 ToScreen(float x, float y) {
    return Vector2{x, 1 - y}.Scaled(Screen::Size().ToFloat());
}

/// Whether the point is in the area where the game is drawn, and not in a black bar beside it. Objects of the game can
/// be behind the bars, but presses must not hit them there.
bool IsInGameArea(Vector2 point) {
    return Rect::FromMinMax({}, Screen::Size().ToFloat()).Contains(point);
}

void FeedButton(const SDL_MouseButtonEvent& event, Vector2 point) {
    if (event.button != SDL_BUTTON_LEFT)
        return;
    if (event.state == SDL_RELEASED)
        Input::FeedRelease(point);
    else if (IsInGameArea(point))
        Input::FeedPress(point);
}

void FeedKey(const SDL_KeyboardEvent& event) {
    modifiers = event.keysym.mod;
    const Key key = event.type == SDL_KEYDOWN ? KeyOf(event.keysym) : Key::None;
    // If the player holds the back key, its repetitions must not close one screen after another.
    if (key != Key::None && !(key == Key::Escape && event.repeat))
        Input::FeedKey(key, modifiers & KMOD_SHIFT, modifiers & (KMOD_CTRL | KMOD_GUI), event.repeat);
}

/// Passes on typed text, but not the letter of a shortcut. Control and Alt together aren't a shortcut, because they
/// stand for the key AltGr, which types additional characters.
void FeedText(const char* text) {
    if (!(modifiers & KMOD_CTRL) || modifiers & KMOD_ALT)
        Input::FeedText(text);
}

} // namespace

Key KeyOf(const SDL_Keysym& keysym) {
    static constexpr std::pair<SDL_Keycode, Key> keys[] = {{SDLK_ESCAPE, Key::Escape},
                                                           {SDLK_AC_BACK, Key::Escape},
                                                           {SDLK_RETURN, Key::Enter},
                                                           {SDLK_KP_ENTER, Key::Enter},
                                                           {SDLK_TAB, Key::Tab},
                                                           {SDLK_BACKSPACE, Key::Backspace},
                                                           {SDLK_DELETE, Key::Delete},
                                                           {SDLK_LEFT, Key::Left},
                                                           {SDLK_RIGHT, Key::Right},
                                                           {SDLK_UP, Key::Up},
                                                           {SDLK_DOWN, Key::Down},
                                                           {SDLK_HOME, Key::Home},
                                                           {SDLK_END, Key::End},
                                                           {SDLK_a, Key::A},
                                                           {SDLK_c, Key::C},
                                                           {SDLK_v, Key::V},
                                                           {SDLK_x, Key::X}};
    const SDL_Keycode code = LatinCodeOf(keysym);
    for (const auto& [known, key] : keys) {
        if (known == code)
            return key;
    }
    return Key::None;
}

void FeedInputFrom(const SDL_Event& event, Vector2 pictureSize) {
    const auto mouseAt = [&](int x, int y) { return ToScreen((x + 0.5f) / pictureSize.x, (y + 0.5f) / pictureSize.y); };
    // The id of a finger must not be negative, because the mouse has the id -1.
    const auto feedFinger = [&](auto feed) {
        feed(ToScreen(event.tfinger.x, event.tfinger.y), static_cast<int>(event.tfinger.fingerId & INT32_MAX));
    };
    switch (event.type) {
    case SDL_MOUSEMOTION: return Input::FeedMove(mouseAt(event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: return FeedButton(event.button, mouseAt(event.button.x, event.button.y));
    case SDL_MOUSEWHEEL:
        if (IsInGameArea(Input::PointerPosition()))
            Input::FeedWheel({event.wheel.preciseX, event.wheel.preciseY});
        return;
    case SDL_FINGERDOWN: return feedFinger(Input::FeedPress);
    case SDL_FINGERMOTION: return feedFinger(Input::FeedMove);
    case SDL_FINGERUP: return feedFinger(Input::FeedRelease);
    case SDL_KEYDOWN:
    case SDL_KEYUP: return FeedKey(event.key);
    case SDL_TEXTINPUT: return FeedText(event.text.text);
    case SDL_TEXTEDITING: return Input::FeedComposition(event.edit.text);
    case SDL_TEXTEDITING_EXT:
        Input::FeedComposition(event.editExt.text ? event.editExt.text : "");
        return SDL_free(event.editExt.text);
    }
}

} // namespace Engine
