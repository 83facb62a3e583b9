#include "engine/window/window.h"

#include "engine/frame/frame_loop.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/window/painter.h"
#include "engine/window/window_input.h"
#include "runtime/files.h"
#include "runtime/numeric.h"

#include <SDL_image.h>

#include <algorithm>

namespace Engine {
namespace {

constexpr float shareOfDisplayHeight = 0.9f;
constexpr Vector2Int minWindowSize{180, 320};

struct Video {
    Video() {
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
        // Without this, text that an input method is still composing would arrive in several parts if it has more than
        // 31 bytes.
        SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
        // Without this, SDL could choose a driver that shows nothing.
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, getenv("WAYLAND_DISPLAY") ? "x11,wayland" : "x11",
                                SDL_HINT_DEFAULT);
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
            throw IoError("There is no display to open a window on; run with --headless to do without one");
    }
    ~Video() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }
};

SDL_Window* OpenPortraitWindow(const std::string& title) {
    Vector2 size = Screen::designSize.ToFloat();
    if (SDL_Rect display; SDL_GetDisplayUsableBounds(0, &display) == 0)
        size *= std::min(1.0f, static_cast<float>(display.h) * shareOfDisplayHeight / size.y);
    return SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, RoundToInt(size.x),
                            RoundToInt(size.y), SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
}

/// Returns the size of the largest picture that fits into `pixels` and has the proportions of `Screen::designSize`. If
/// only a row or a column of pixels would remain black, because of rounding, the picture includes it.
Vector2Int PortraitWithin(Vector2Int pixels) {
    const Vector2 room = pixels.ToFloat();
    const Vector2 design = Screen::designSize.ToFloat();
    const Vector2 fitted = design * std::min(room.x / design.x, room.y / design.y);
    return Vector2::Distance(fitted, room) < 2 ? pixels : Vector2Int{RoundToInt(fitted.x), RoundToInt(fitted.y)};
}

/// Ends a press of the mouse when the window loses the focus, because the window isn't notified if the button is
/// released after that.
void CancelMousePress() {
    const auto isHeld = [](const Pointer& pointer) { return pointer.id == Pointer::mouseId && pointer.IsDown(); };
    if (std::ranges::any_of(Input::Pointers(), isHeld))
        Input::CancelPresses();
}

} // namespace

struct Window::Native {
    explicit Native(const std::string& title)
        : window(Own(OpenPortraitWindow(title))), painter(SDL_CreateRenderer(window.get(), /*index=*/-1, /*flags=*/0)) {
    }

    Video video;
    SdlOwned<SDL_Window> window;
    Painter painter;
};

Window::Window(const std::string& title) : native(std::make_unique<Native>(title)) {
    const SdlOwned<SDL_Surface> icon(IMG_Load((ShippedDataFolder() / "art/icon.svg").c_str()));
    SDL_SetWindowIcon(native->window.get(), icon.get());
    SDL_SetWindowMinimumSize(native->window.get(), minWindowSize.x, minWindowSize.y);
    FitScreen();
}

Window::~Window() = default;

void Window::HandleEvents(TimeSpan wait) {
    UpdateSystemTextInputAndClipboard();
    if (wait > TimeSpan())
        SDL_WaitEventTimeout(nullptr, RoundToInt(wait.TotalMilliseconds()));
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (event.type == SDL_QUIT) {
            FrameLoop::RequestQuit();
        } else if (event.type == SDL_WINDOWEVENT) {
            HandleWindowEvent(event.window.event);
        } else if (event.type == SDL_RENDER_DEVICE_RESET || event.type == SDL_RENDER_TARGETS_RESET) {
            native->painter.ForgetTextures();
            presentedPictureVersion.reset();
        } else {
            const bool isPaste = event.type == SDL_KEYDOWN && KeyOf(event.key.keysym) == Key::V &&
                                 event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI);
            if (isPaste)
                ReadClipboard();
            FeedInputFrom(event, Screen::Size().ToFloat());
        }
    }
}

void Window::Present() {
    if (presentedPictureVersion != Screen::PictureVersion()) {
        const PictureQuality quality = native->painter.PaintWithAvailableTextures();
        // The previous frame stays visible until the new picture is ready.
        if (quality == PictureQuality::Missing)
            return;
        if (quality == PictureQuality::Sharp)
            presentedPictureVersion = Screen::PictureVersion();
        SDL_RenderPresent(native->painter.Renderer());
    }
    // The picture is visible now, so there is time to prepare for the next one.
    native->painter.CreateTexturePageAhead();
}

Bitmap Window::Capture() {
    native->painter.Paint();
    return native->painter.ReadPixels();
}

void Window::HandleWindowEvent(int kind) {
    switch (kind) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: return FitScreen();
    // The window must be painted again, even if the picture hasn't changed.
    case SDL_WINDOWEVENT_EXPOSED: return presentedPictureVersion.reset();
    case SDL_WINDOWEVENT_FOCUS_LOST: return CancelMousePress();
    case SDL_WINDOWEVENT_MINIMIZED: Input::CancelPresses(); return FrameLoop::SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED: return FrameLoop::SetPaused(false);
    }
}

void Window::FitScreen() {
    Vector2Int pixels;
    SDL_GetRendererOutputSize(native->painter.Renderer(), &pixels.x, &pixels.y);
    Screen::SetSize(PortraitWithin(pixels));
    // This makes SDL centre the picture in the window, and convert the positions of the mouse and the fingers
    // accordingly.
    SDL_RenderSetLogicalSize(native->painter.Renderer(), Screen::Width(), Screen::Height());
}

void Window::UpdateSystemTextInputAndClipboard() {
    const bool isTextInputActive = SDL_IsTextInputActive() == SDL_TRUE;
    if (Input::IsTyping() != isTextInputActive)
        Input::IsTyping() ? SDL_StartTextInput() : SDL_StopTextInput();
    if (sharedClipboard != Input::Clipboard()) {
        sharedClipboard = Input::Clipboard();
        SDL_SetClipboardText(sharedClipboard.c_str());
    }
}

/// Reads the system's clipboard. This happens only when the player pastes, because it must wait for the program in
/// which the text was copied.
void Window::ReadClipboard() {
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    sharedClipboard = text ? text.get() : "";
    Input::SetClipboard(sharedClipboard);
}

} // namespace Engine
