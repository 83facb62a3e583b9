#include "engine/window/window_input.h"

#include "engine/input/input.h"
#include "engine/render/screen.h"

#include <SDL.h>

namespace Engine {
namespace {

Key KeyOf(SDL_Keycode code) {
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
    for (const auto& [known, key] : keys) {
        if (known == code)
            return key;
    }
    return Key::None;
}

/// From fractions of the window, counted from its top left.
Vector2 ToScreen(float x, float y) {
    return Vector2{x, 1 - y}.Scaled(Screen::Size().ToFloat());
}

void FeedKey(const SDL_KeyboardEvent& event) {
    const Key key = KeyOf(event.keysym.sym);
    // A held back key would close one screen after another.
    if (key != Key::None && !(key == Key::Escape && event.repeat))
        Input::FeedKey(key, event.keysym.mod & KMOD_SHIFT, event.keysym.mod & (KMOD_CTRL | KMOD_GUI), event.repeat);
}

} // namespace

void FeedInputFrom(const SDL_Event& event, Vector2 windowSize) {
    const auto mouseAt = [&](int x, int y) { return ToScreen((x + 0.5f) / windowSize.x, (y + 0.5f) / windowSize.y); };
    const auto feedFinger = [&](auto feed) {
        feed(ToScreen(event.tfinger.x, event.tfinger.y), static_cast<int>(event.tfinger.fingerId & INT32_MAX));
    };
    switch (event.type) {
    case SDL_MOUSEMOTION: return Input::FeedMove(mouseAt(event.motion.x, event.motion.y));
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) {
            const auto feed = event.button.state == SDL_PRESSED ? Input::FeedPress : Input::FeedRelease;
            feed(mouseAt(event.button.x, event.button.y), Pointer::mouseId);
        }
        return;
    case SDL_MOUSEWHEEL: return Input::FeedWheel({event.wheel.preciseX, event.wheel.preciseY});
    case SDL_FINGERDOWN: return feedFinger(Input::FeedPress);
    case SDL_FINGERMOTION: return feedFinger(Input::FeedMove);
    case SDL_FINGERUP: return feedFinger(Input::FeedRelease);
    case SDL_KEYDOWN: return FeedKey(event.key);
    case SDL_TEXTINPUT: return Input::FeedText(event.text.text);
    case SDL_TEXTEDITING: return Input::FeedComposition(event.edit.text);
    case SDL_TEXTEDITING_EXT:
        Input::FeedComposition(event.editExt.text ? event.editExt.text : "");
        return SDL_free(event.editExt.text);
    }
}

} // namespace Engine
