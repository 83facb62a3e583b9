/*
 * Pushes hand-made SDL events through the queue of a real window and checks what the input state,
 * a button, an input field and the frame loop make of them. The fixture opens the window with
 * SDL's dummy driver and shows a canvas with those two controls. A test sends one event at a time:
 * the window takes it from the queue, and then frames run, so that the controls have reacted
 * before the next expectation.
 */
#include "engine/controls/button.h"
#include "engine/frame/frame_loop.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/text/input_field.h"
#include "engine/text/text.h"
#include "engine/window/window.h"
#include "tests/engine/canvas_fixture.h"

#include <SDL2/SDL_events.h>

namespace Engine {
namespace {

/// While this object exists, windows open without a display, and receive only the events that the test sends.
struct NoDisplay {
    // SDL looks for its drivers when video and the renderer start, so these variables must be set
    // before a window opens.
    static constexpr std::pair<const char*, const char*> environment[]{
        {"SDL_VIDEODRIVER", "dummy"}, {"SDL_RENDER_DRIVER", "software"}, {"DBUS_SESSION_BUS_ADDRESS", "disabled:"}};

    NoDisplay() {
        for (const auto& [name, value] : environment)
            setenv(name, value, 1);
    }

    ~NoDisplay() {
        for (const auto& [name, value] : environment)
            unsetenv(name);
    }
};

/// Tests events such as those of fingers, input methods and window managers, which a virtual display can't send.
class WindowTest : public CanvasTest {
protected:
    WindowTest() {
        // Takes the events that opening the window has queued, so that they don't mix with those
        // of a test.
        window.HandleEvents();
        // The button covers the top left corner. A finger at 0.05 hits it, and one at 0.75 misses
        // it.
        Show(R"(<Canvas/>
            <Node name="button"><Image/><Component of="Button"/><RectTransform anchor="top_left" size="100"/></Node>
            <Node name="field"><Component of="InputField"/><RectTransform size="300 60"/>
              <Node name="label"><Component of="Text"/><RectTransform size="300 60"/></Node></Node>)");
        Get<Button>("button").onClick.Add([this] { ++clicks; });
    }

    // SDL_PushEvent returns 1 when it has queued the event, and 0 when a filter dropped it. A
    // failed assertion leaves this helper, but not the test that called it.
    void Send(SDL_Event event) {
        ASSERT_EQ(SDL_PushEvent(&event), 1);
        window.HandleEvents();
        RunFrames();
    }

    void SendWindowEvent(SDL_WindowEventID kind) {
        SDL_Event event{.type = SDL_WINDOWEVENT};
        event.window.event = kind;
        Send(event);
    }

    /// Sends an event of a finger. `place` is 0 in the top left corner of the window, and 1 in the bottom right corner.
    void SendFinger(SDL_EventType type, SDL_FingerID id, float place) {
        SDL_Event event{.type = type};
        event.tfinger.fingerId = id;
        event.tfinger.x = event.tfinger.y = place;
        Send(event);
    }

    // The frames and the events after the activation let the field and the window catch up before
    // a test sends text.
    void FocusField() {
        Get<InputField>("field").ActivateInputField();
        RunFrames();
        window.HandleEvents();
    }

    // SDL_TEXTEDITING has room for 32 bytes, so longer text comes as this extended event. It
    // carries a pointer to memory of SDL's heap that the receiver must free, hence the copy.
    void Compose(const char* text) {
        SDL_Event event{.type = SDL_TEXTEDITING_EXT};
        event.editExt.text = SDL_strdup(text);
        Send(event);
    }

    // Must stay above the window. Members are built in this order and destroyed in reverse, so the
    // variables are set before the window opens and last until it has closed.
    NoDisplay display;
    Window window{"Test"};
    int clicks = 0;
};

TEST_F(WindowTest, FingersAreToldApartAndTap) {
    // SDL's finger IDs are arbitrary numbers. A negative one must still be told apart from the
    // mouse.
    SendFinger(SDL_FINGERDOWN, -1, 0.9f);
    SendFinger(SDL_FINGERDOWN, 8, 0.05f);
    SendFinger(SDL_FINGERMOTION, -1, 0.75f);
    ASSERT_EQ(Input::Pointers().size(), 2u);
    EXPECT_NE(Input::Pointers()[0].id, Pointer::mouseId);
    // SDL measures y downwards and the engine upwards, so 0.75 from the top becomes 0.25 of the
    // height.
    EXPECT_THAT(Input::Pointers()[0].position, IsNear(Screen::Size().ToFloat().Scaled({0.75f, 0.25f})));

    // This finger lifts outside the button, so nothing is clicked. The other one went down and up
    // on the button, and counts as a tap.
    SendFinger(SDL_FINGERUP, -1, 0.75f);
    EXPECT_EQ(clicks, 0);
    SendFinger(SDL_FINGERUP, 8, 0.05f);
    EXPECT_EQ(clicks, 1);
}

TEST_F(WindowTest, AMouseThatLosesTheFocusAmidADragLetsGo) {
    SDL_Event press{.type = SDL_MOUSEBUTTONDOWN};
    press.button.button = SDL_BUTTON_LEFT;
    press.button.state = SDL_PRESSED;
    Send(press);
    ASSERT_TRUE(Input::Pointers().at(0).IsDown());
    SendWindowEvent(SDL_WINDOWEVENT_FOCUS_LOST);
    // The test sends no release. A motion event without a held button follows the loss of focus,
    // and after it the press must be over.
    Send({.type = SDL_MOUSEMOTION});
    EXPECT_FALSE(Input::Pointers().at(0).IsDown());
}

TEST_F(WindowTest, ShortcutsWorkOnAnyKeyboardAndTypeNothing) {
    // Sends a key and then its text, in the order in which SDL reports typing. The text that
    // follows a shortcut must not reach the field.
    const auto press = [&](SDL_Keycode letter, SDL_Scancode place, int modifiers, const char* text) {
        SDL_Event key{.type = SDL_KEYDOWN};
        key.key.keysym = {.scancode = place, .sym = letter, .mod = static_cast<Uint16>(modifiers)};
        Send(key);
        SDL_Event typed{.type = SDL_TEXTINPUT};
        SDL_strlcpy(typed.text.text, text, sizeof typed.text.text);
        Send(typed);
    };
    const auto text = [&] { return Get<InputField>("field").GetText(); };
    FocusField();
    press(U'ф', SDL_SCANCODE_A, KMOD_NONE, "ф");
    press(U'٥', SDL_SCANCODE_5, KMOD_NONE, "٥");
    // Ctrl with the right Alt is how AltGr may arrive, so this has to type its character and not
    // act as a shortcut.
    press('q', SDL_SCANCODE_Q, KMOD_LCTRL | KMOD_RALT, "@");
    EXPECT_EQ(text(), "ф٥@");

    // A letter that isn't Latin is judged by the place of its key: here A selects everything, X
    // cuts it, and V below pastes it back.
    press(U'ф', SDL_SCANCODE_A, KMOD_LCTRL, "ф");
    press(U'χ', SDL_SCANCODE_X, KMOD_LCTRL, "χ");
    EXPECT_EQ(text(), "");
    press(U'ה', SDL_SCANCODE_V, KMOD_LCTRL, "ה");
    EXPECT_EQ(text(), "ф٥@");
    // A French keyboard has the letter Q where others have A. So this is Ctrl+Q, which does nothing.
    press('q', SDL_SCANCODE_A, KMOD_LCTRL, "q");
    // The caret is at the end, so Delete removes nothing. Had the key before it selected the text,
    // the field would now be empty.
    press(SDLK_DELETE, SDL_SCANCODE_DELETE, KMOD_NONE, "");
    EXPECT_EQ(text(), "ф٥@");
}

TEST_F(WindowTest, AWideWindowKeepsThePortraitInItsMiddle) {
    SDL_Window* native = nullptr;
    // SDL counts window IDs upwards from 1. The loop ends at the first one that exists, so a
    // window must be open.
    for (Uint32 id = 1; !native; ++id)
        native = SDL_GetWindowFromID(id);
    SDL_SetWindowSize(native, 1000, 667);
    window.HandleEvents();
    EXPECT_EQ(Screen::Size(), (Vector2Int{375, 667}));

    SDL_Event event{.type = SDL_MOUSEMOTION};
    event.motion.windowID = SDL_GetWindowID(native);
    // The portrait is 375 wide in a window of 1000, which leaves 312.5 on either side. So 500 -
    // 312.5 = 187.5 is its middle.
    event.motion.x = 500;
    Send(event);
    EXPECT_NEAR(Input::PointerPosition().x, 375 / 2.0f, 1.5);

    SDL_Event press{.type = SDL_MOUSEBUTTONDOWN};
    press.button.windowID = event.motion.windowID;
    press.button.button = SDL_BUTTON_LEFT;
    press.button.state = SDL_PRESSED;
    // The press at 100 falls into the left margin and must not count. It comes first, because a
    // press at 500 would leave the pointer down.
    for (const auto& [x, isHeard] : {std::pair{100, false}, {500, true}}) {
        press.button.x = x;
        Send(press);
        EXPECT_EQ(Input::Pointers().at(0).IsDown(), isHeard);
    }
}

TEST_F(WindowTest, MinimisingPausesAndEndsAPressButLosingFocusDoesNeither) {
    SendFinger(SDL_FINGERDOWN, 1, 0.05f);
    SendWindowEvent(SDL_WINDOWEVENT_FOCUS_LOST);
    EXPECT_FALSE(FrameLoop::IsPaused());
    EXPECT_TRUE(Get<Button>("button").IsPressed());

    SendWindowEvent(SDL_WINDOWEVENT_MINIMIZED);
    EXPECT_TRUE(FrameLoop::IsPaused());
    SendWindowEvent(SDL_WINDOWEVENT_RESTORED);
    EXPECT_FALSE(FrameLoop::IsPaused());
    // The finger lifts on the button where it went down. This would click if the press had
    // outlived the minimising.
    SendFinger(SDL_FINGERUP, 1, 0.05f);
    EXPECT_FALSE(Get<Button>("button").IsPressed());
    EXPECT_EQ(clicks, 0);
}

TEST_F(WindowTest, ALongCompositionArrivesWholeAndEndsWithTheEditing) {
    // Fifteen characters of three bytes each make 45 bytes, more than a plain editing event holds.
    const char* sentence = "きょうはとてもいいてんきですね";
    FocusField();
    EXPECT_TRUE(SDL_IsTextInputActive());
    Compose(sentence);
    EXPECT_EQ(Input::Composition(), sentence);

    SDL_Event commit{.type = SDL_TEXTINPUT};
    SDL_strlcpy(commit.text.text, "ok", sizeof commit.text.text);
    Send(commit);
    Compose("ni");
    // The label shows the committed "ok" followed by the unfinished "ni".
    EXPECT_EQ(Get<Text>("label").GetText(), "okni");

    // Ending the editing discards "ni". The field is focused again to show that the composition
    // doesn't come back.
    Get<InputField>("field").DeactivateInputField();
    FocusField();
    RunFrames();
    EXPECT_EQ(Get<Text>("label").GetText(), "ok");
}

} // namespace
} // namespace Engine
