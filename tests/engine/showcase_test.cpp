/*
 * Drives a real window on an X server of its own with the events of xdotool: a click, a drag, the
 * wheel and typed keys. Each input goes out through `ActAt`, `display.Act` or a direct xdotool
 * call, and `ShowUntil` then runs frames until the scene shows the effect. The steps share one
 * scene and build on each other, so their order counts.
 */
#include "engine/controls/scroll_view.h"
#include "engine/controls/slider.h"
#include "engine/render/picture_file.h"
#include "engine/render/screen.h"
#include "engine/scene/scene_manager.h"
#include "engine/text/input_field.h"
#include "engine/window/window.h"
#include "runtime/format.h"
#include "runtime/numeric.h"
#include "tests/engine/engine_fixture.h"
#include "tests/engine/input_driver.h"
#include "tests/engine/virtual_display.h"

namespace Engine {
namespace {

class RealWindowTest : public EngineTest {
protected:
    static constexpr const char* title = "Engine Showcase";

    // Needs a node of that name in the loaded scene, since the result of `FindNode` is
    // dereferenced at once.
    static Vector2 PointOf(std::string_view name) { return InputDriver::PointOf(*SceneManager::FindNode(name)); }

    /// Moves the mouse pointer of the virtual display to a point of the screen, and then runs further xdotool commands.
    void ActAt(Vector2 point, const std::string& commands) {
        // The scene counts y upwards and xdotool downwards, so on a screen 1500 high a y of 100
        // becomes 1400.
        display.Act(title, Format("mousemove --window %1 {0} {1} {2}", RoundToInt(point.x),
                                  Screen::Height() - RoundToInt(point.y), commands));
    }

    [[nodiscard]] bool ShowUntil(const std::function<bool()>& isDone) {
        return RunUntil([&] {
            clock.Advance(TimeSpan::FromSeconds(frameSeconds));
            window.HandleEvents();
            window.Present();
            return isDone();
        });
    }

    // Has to stand before `window`: the display must be set up before the window opens and must
    // outlive it.
    VirtualDisplay display{{900, 1500}};
    Window window{title};
};

TEST_F(RealWindowTest, TakesAClickADragTheWheelAndTypedText) {
    const Ref<SceneLoad> load = SceneManager::LoadScene("EngineShowcase");
    ASSERT_TRUE(ShowUntil([&] { return load->IsDone(); }));
    ASSERT_TRUE(load->Succeeded());
    const Handle<ScrollView> list = SceneManager::FindComponent<ScrollView>();
    const Handle<Slider> slider = SceneManager::FindComponent<Slider>();
    const Handle<InputField> field = SceneManager::FindComponent<InputField>();
    display.Act(title, "windowfocus --sync %1");

    ASSERT_FALSE(SceneManager::FindNode("Fountain"));
    ActAt(PointOf("Build"), "click 1");
    EXPECT_TRUE(ShowUntil([] { return SceneManager::FindNode("Fountain") != nullptr; }));

    // The value already changes while the button is down, so the wait also asks for the release.
    ActAt(PointOf("Knob"), "mousedown 1 mousemove_relative 239 0 mouseup 1");
    EXPECT_TRUE(ShowUntil([&] { return slider->GetValue() > 0.25f && !slider->IsPressed(); }));
    EXPECT_NEAR(slider->GetValue(), 0.65f, 0.01f);

    // Button 5 is one notch of the wheel downwards.
    ActAt(PointOf("Stock"), "click 5");
    EXPECT_TRUE(ShowUntil([&] { return list->Offset().y > 0; }));
    EXPECT_NEAR(list->Offset().y, 100, 0.01f);

    // Dragging down by 50 takes the offset from 100 back to 50. The button stays down until the
    // velocity has died away, so that the release doesn't throw the list further.
    ActAt(PointOf("Stock"), "mousedown 1 mousemove_relative 0 50");
    EXPECT_TRUE(ShowUntil([&] { return list->IsDragging() && list->Velocity().Magnitude() < 1; }));
    display.Act(title, "mouseup 1");
    EXPECT_TRUE(ShowUntil([&] { return !list->IsDragging(); }));
    EXPECT_NEAR(list->Offset().y, 50, 0.5f);

    ActAt(PointOf("Name"), "click 1");
    ASSERT_TRUE(ShowUntil([&] { return field->IsFocused() && !field->IsPressed(); }));
    // Real keys go to the window that has the focus. `Act` would send them directly to the window that it is given, so
    // the test runs xdotool without it.
    ASSERT_EQ(std::system("xdotool type 'Willow Bendd' && xdotool key BackSpace exclam"), 0);
    // The exclamation mark is the last key, so once it is there the backspace has already removed
    // the second "d".
    EXPECT_TRUE(ShowUntil([&] { return field->GetText().ends_with('!'); }));
    EXPECT_EQ(field->GetText(), "Willow Bend!");

    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "screenshots";
    std::filesystem::create_directories(folder);
    PictureFile::SavePng(window.Capture(), folder / "engine_showcase.png");
}

} // namespace
} // namespace Engine
