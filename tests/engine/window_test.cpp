#include "engine/camera/camera.h"
#include "engine/controls/button.h"
#include "engine/input/handlers.h"
#include "engine/render/picture_file.h"
#include "engine/render/screen.h"
#include "engine/text/input_field.h"
#include "engine/window/window.h"
#include "tests/engine/canvas_fixture.h"

#include <csignal>
#include <cstdio>

/// SDL's connection to the desktop's message bus is never freed.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus-1\n";
}

namespace Engine {
namespace {

/// An X server of the test's own, which windows open on for as long as it lives.
class VirtualDisplay {
public:
    VirtualDisplay() {
        int number = 0;
        if (std::fscanf(server, "%d %d", &processId, &number) != 2)
            throw IoError("Xvfb did not start");
        setenv("DISPLAY", Format(":{0}", number).c_str(), true);
        // The graphics drivers leak, which the sanitiser would report.
        setenv("SDL_RENDER_DRIVER", "software", false);
        setenv("SDL_FRAMEBUFFER_ACCELERATION", "0", false);
    }
    ~VirtualDisplay() {
        unsetenv("DISPLAY");
        kill(processId, SIGTERM);
        pclose(server);
    }

private:
    FILE* server =
        popen("echo $$; exec timeout 120 Xvfb -displayfd 1 -screen 0 1200x1100x24 -nolisten tcp 2>/dev/null", "r");
    pid_t processId = 0;
};

struct Probe : Component, IDragHandler, IScrollHandler {
    void OnDrag(const PointerEvent& event) override { dragged = event.position - event.pressPosition; }
    void OnScroll(const PointerEvent& event) override { scrolled += event.scrollDelta.y; }

    Vector2 dragged;
    float scrolled = 0;
};

constexpr const char* showcase = R"(
    <Node id="eye" position="0 9 -9" rotation="50 0 0" tag="MainCamera"><Camera background="#9fd8f5"/></Node>
    <Node position="0 0 2" rotation="90 0 30"><SpriteRenderer sprite="card" color="#7cc36b" size="9"/></Node>
    <Node position="-1.8 0.8 3"><SpriteRenderer sprite="emoji:🏰" size="2" sortingOrder="2"/></Node>
    <Node><LineRenderer positions="-1.8 0 3, 0 0 0, 2 0 4" color="#fff3c4" width="0.15" sortingOrder="1"/></Node>
    <Node name="march" position="1.2 1 1" rotation="20 -20 0" scale="0.012">
      <Canvas renderMode="world" sortingOrder="3"/><RectTransform size="220 88"/>
      <Image sprite="card" color="#f59e0b"/><Button/>
      <Node><Text text="March" fontSize="40" align="center"/><RectTransform anchor="stretch"/></Node>
    </Node>
    <Node><Canvas/><CanvasScaler/>
      <Node><RectTransform anchor="stretch_top" inset="24"/><Image sprite="card"/>
        <VerticalLayoutGroup padding="28" spacing="16" expandWidth="true"/><ContentSizeFitter verticalFit="preferred"/>
        <Node><Text color="#223" text="&lt;b>Welcome back!&lt;/b> 🎉 Your builders have been busy, and the harvest 🌾 is ready to be gathered."/></Node>
        <Node name="field"><Image sprite="card" color="#e5e7eb" borderScale="0.5"/><LayoutElement preferredHeight="80"/>
          <InputField label="@typed"/>
          <Node id="typed"><Text color="#223"/><RectTransform anchor="stretch" inset="20 0"/></Node>
        </Node>
      </Node>
      <Node name="list"><RectTransform anchor="stretch_bottom" height="400" inset="24"/><Image sprite="card"/>
        <RectMask padding="20"/>
        <Node><RectTransform anchor="stretch_top" inset="28 -20"/><VerticalLayoutGroup spacing="12" expandWidth="true"/>
          {0}{0}{0}{0}{0}
        </Node>
      </Node>
    </Node>)";

constexpr const char* row = R"(
    <Node><Image sprite="card" color="#3b82f6" borderScale="0.6"/><HorizontalLayoutGroup padding="20" spacing="16" align="left"/>
      <LayoutElement minHeight="88"/>
      <Node><Image sprite="missing"/><LayoutElement preferredWidth="48" preferredHeight="48"/></Node>
      <Node><Text text="Governor of the Northern Reach"/></Node>
    </Node>)";

class WindowTest : public CanvasTest {
protected:
    static void Do(const std::string& commands) {
        ASSERT_EQ(std::system(("xdotool search --name Showcase " + commands).c_str()), 0);
    }

    std::string MoveTo(std::string_view name, const Handle<Camera>& camera = nullptr) const {
        const RectTransform& rect = Get<RectTransform>(name);
        const Vector3 center = rect.Node().TransformPoint(Vector3::FromXY(rect.LocalRect().Center()));
        const Vector2 point = RectTransform::WorldToScreenPoint(center, camera);
        return Format("mousemove --window %1 {0:F0} {1:F0} ", point.x, Screen::Height() - point.y);
    }

    bool HandleUntil(const std::function<bool()>& isDone) {
        return RunUntil([&] {
            window.HandleEvents();
            return isDone();
        });
    }

    VirtualDisplay display;
    Window window{"Showcase"};
};

TEST_F(WindowTest, TakesARealClickDragWheelTypingAndResize) {
    WriteData(
        "art/card.svg",
        R"(<svg width="72" height="72" data-border="32"><rect width="72" height="72" rx="32" fill="#fff"/></svg>)");
    Show(Format(showcase, row));
    const Handle<Probe> probe = NodeNamed("list").AddComponent<Probe>();
    int clicks = 0;
    Get<Button>("march").onClick.Add([&] { ++clicks; });
    window.Present();

    Do("windowfocus --sync %1 windowsize %1 600 1000");
    ASSERT_TRUE(HandleUntil([] { return Screen::Size() == Vector2Int{600, 1000}; }));
    RunFrames();

    Do(MoveTo("march", Camera::Main()) + "click 1");
    EXPECT_TRUE(HandleUntil([&] { return clicks == 1; }));

    Do(MoveTo("list") + "click 4 mousedown 1 mousemove_relative -- 0 -60 mouseup 1");
    EXPECT_TRUE(HandleUntil([&] { return probe->scrolled == 1 && Approximately(probe->dragged.y, 60); }));

    Do(MoveTo("field") + "click 1");
    ASSERT_TRUE(HandleUntil(Input::IsTyping));
    window.HandleEvents();
    ASSERT_EQ(std::system("xdotool type 'Hello, realmx' && xdotool key BackSpace"), 0);
    EXPECT_TRUE(HandleUntil([&] { return Get<InputField>("field").GetText() == "Hello, realm"; }));

    // Kept beside the test program, for a person to look at.
    const Bitmap picture = window.Capture();
    PictureFile::SavePng(picture, std::filesystem::read_symlink("/proc/self/exe").replace_filename("window_test.png"));
    EXPECT_EQ(picture.At(300, 25), (Color32{255, 255, 255}));
    EXPECT_EQ(picture.At(19, 19), (Color32{0x9f, 0xd8, 0xf5}));
}

} // namespace
} // namespace Engine
