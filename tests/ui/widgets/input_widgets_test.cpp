/*
 * Plays the user's part: taps, presses and keys go through input, and widgets answer by calling
 * on_call, whose arguments TakeCalls returns as JSON text. Taking the calls also clears them, so a
 * check sees what came since the last one. Other tests change a control from code or data and read
 * its state back.
 */
#include "engine/assets/assets.h"
#include "engine/canvas/image.h"
#include "engine/controls/toggle.h"
#include "engine/render/sprite.h"
#include "engine/text/input_field.h"
#include "tests/ui/widgets/widget_fixture.h"
#include "ui/controls/custom_slider_view.h"

namespace Nuvo {
namespace {

using testing::AllOf, testing::ElementsAre, testing::Ge, testing::IsEmpty, testing::Lt, testing::SizeIs;
using InputWidgetTest = WidgetTest;

TEST_F(InputWidgetTest, ButtonsCallBackUnlessTheyLeaveThatToAListener) {
    Show(R"(<Node name="buy"><Image/><ActionableButton transition="sprite_swap"><sprites disabled="emoji:🔒"/>
              </ActionableButton><ActionableButtonWidget key="gold >= 10" call="on_call" args="buy_args"/></Node>
            <Node name="sell"><Image/><RectTransform anchor="top"/><Component of='Button'/>
              <ButtonWidget call="on_call" customTrigger="true"/></Node>)");
    // The unmet condition shows the lock but does not block the call: the single [12] is buy's.
    // sell makes none, as customTrigger leaves the calling to others.
    Feed(R"({"gold": 5, "buy_args": [12]})");
    input.Tap(NodeAt("buy"));
    EXPECT_EQ(At<Image>("buy").ShownSprite(), Assets::Get<Sprite>("emoji:🔒"));
    input.Tap(NodeAt("sell"));
    EXPECT_THAT(TakeCalls(), ElementsAre("[12]"));
    Feed(R"({"gold": 10})");
    EXPECT_FALSE(At<Image>("buy").ShownSprite());
}

TEST_F(InputWidgetTest, ALongPressFiresOnceInItsLife) {
    Show(R"(<Node name="hold"><Image/><Component of='Button'/>
              <LongPressButtonWidget call="on_call" pressDurationMilliseconds="1500"/></Node>)");
    const Vector2 point = InputDriver::PointOf(NodeAt("hold"));
    // Two presses of 1 s do not add up to the 1.5 s needed. The first of 2 s fires and uses up the
    // only call.
    for (const auto& [seconds, calls] : {std::pair(1, 0), {1, 0}, {2, 1}, {2, 0}}) {
        input.Press(point);
        RunSeconds(seconds);
        input.Release(point);
        EXPECT_THAT(TakeCalls(), SizeIs(calls));
    }
}

TEST_F(InputWidgetTest, ALongPressNeedsAUsableControlAndAFinger) {
    Show(R"(<Node name="hold"><Image/><Component of='Button'/>
              <LongPressButtonWidget call="on_call" pressDurationMilliseconds="1500"/></Node>)");
    // The 2 s after the disturbance would suffice alone, so no call means that losing the control
    // ended this press for good, though the finger stayed down.
    const auto holdWhile = [&](auto disturb) {
        input.Press(InputDriver::PointOf(NodeAt("hold")));
        RunSeconds(1);
        disturb(false);
        RunFrames(2);
        disturb(true);
        RunSeconds(2);
        input.Release(Vector2{1, 1});
        return TakeCalls();
    };
    EXPECT_THAT(holdWhile([&](bool usable) { At<Selectable>("hold").SetInteractable(usable); }), IsEmpty());
    EXPECT_THAT(holdWhile([&](bool shown) { NodeAt("hold").SetActive(shown); }), IsEmpty());
    // Comes last because the button fires once, and shows that the interrupted presses had not
    // used that up.
    EXPECT_THAT(holdWhile([](bool) {}), SizeIs(1));
}

TEST_F(InputWidgetTest, TogglesAndSlidersReportEveryChange) {
    Show(R"(<Node name="sound"><Image/><Component of='Toggle'/><ToggleWidget key="on" call="on_call"/></Node>
            <Node name="amount"><Component of='Slider'/><SliderWidget key="range" call="on_call"/></Node>)");
    Feed(R"({"on": true, "range": {"value": 4.5, "min_value": 0, "max_value": 10}})");
    input.Tap(NodeAt("sound"));
    // The feed's own changes are reported too, before the tap turns the toggle off.
    EXPECT_THAT(TakeCalls(), ElementsAre("[true]", "[4.5]", "[false]"));

    At<Slider>("amount").SetValue(7);
    // The data still says 4.5, but an unrelated refresh must not undo the 7 set since.
    Feed("{}");
    EXPECT_EQ(At<Slider>("amount").GetValue(), 7);
}

TEST_F(InputWidgetTest, DataHearsANodeComeAndGo) {
    // The xml delimiter is needed because a bracket followed by a quote, as in the callbacks,
    // would end a plain raw string.
    Show(R"xml(<Node name="it"><CallbackWidget onAwake="@made.SetActive(true)" onEnable="@shown.SetActive(true)"
              onDisable="@shown.SetActive(false)" onDestroy="@made.SetActive(false)"/></Node>
            <Node id="made" name="made" active="false"/><Node id="shown" name="shown" active="false"/>)xml");
    const auto state = [this] { return std::pair(NodeAt("made").IsActiveSelf(), NodeAt("shown").IsActiveSelf()); };
    EXPECT_EQ(state(), std::pair(true, true));
    NodeAt("it").SetActive(false);
    EXPECT_EQ(state(), std::pair(true, false));
    NodeAt("it").DestroyImmediately();
    EXPECT_EQ(state(), std::pair(false, false));
}

TEST_F(InputWidgetTest, ASubmitOnlyFieldIgnoresLosingTheFocus) {
    Show(R"(<Node name="chat"><Image/><InputFieldSubmitOnly onEndEdit="@self.OnInputSubmitted"/>
              <InputWidget key="draft" submitCall="on_call"/><Node><Component of='Text'/></Node></Node>)");
    Feed(R"({"draft": "Hello"})");
    input.Tap(NodeAt("chat"));
    input.Tap(Vector2{1, 1});
    EXPECT_THAT(TakeCalls(), IsEmpty());

    input.Tap(NodeAt("chat"));
    // Submits the draft kept from before and then empties the field.
    input.PressKey(Key::Enter);
    EXPECT_THAT(TakeCalls(), ElementsAre(R"(["Hello"])"));
    EXPECT_EQ(At<InputField>("chat").GetText(), "");
}

TEST_F(InputWidgetTest, AHeldSliderButtonStepsFasterUpToItsCap) {
    Show(R"(<Node name="view"><CustomSliderView increaseButton="@plus" decreaseButton="@minus"/>
              <Node><Component of='Slider' max="1000"/></Node>
              <Node id="plus" name="plus"><Image/><CustomSliderButton/></Node>
              <Node id="minus" name="minus"><CustomSliderButton/></Node></Node>)");
    CustomSliderView& view = At<CustomSliderView>("view");
    view.SetActionSource(nullptr);
    view.SetCurrentValue(0);
    // Below the slider's maximum of 1000, so the cap is what stops the button.
    view.increaseCap = 200;
    EXPECT_FALSE(At<Selectable>("view/minus").Interactable());
    // Measures the one frame after those given, so frames 11, 42, 73 and 194 of the press: a
    // pause, then 1 and 2 a frame, then nothing at the cap.
    const auto stepAfter = [&](int frames) {
        RunFrames(frames);
        const float before = view.CurrentValue();
        RunFrames();
        return view.CurrentValue() - before;
    };
    input.Press(InputDriver::PointOf(NodeAt("view/plus")));
    EXPECT_EQ(stepAfter(10), 0);
    EXPECT_EQ(stepAfter(30), 1);
    EXPECT_EQ(stepAfter(30), 2);
    EXPECT_EQ(stepAfter(120), 0);
    // The last step may carry the value a little past 200.
    EXPECT_THAT(view.CurrentValue(), AllOf(Ge(200), Lt(204)));
    EXPECT_FALSE(At<Selectable>("view/plus").Interactable());
}

TEST_F(InputWidgetTest, AMultiTintToggleLooksPressedWhileOn) {
    Show(R"(<Node name="tab"><MultiTintToggle usePressedStateAsToggle="true" additionalGraphics="@icon">
                <colors pressed="#F00"/>
                <colorOverrides><Pair graphic="@label"><colors pressed="#00F"/></Pair></colorOverrides>
              </MultiTintToggle><Node id="icon" name="icon"><Image/></Node><Node id="label" name="label"><Image/></Node>
            </Node>)");
    RunFrames();
    // Being on wears the pressed colours: icon takes the toggle's red, label its override's blue.
    At<Toggle>("tab").SetIsOn(true);
    EXPECT_EQ(At<Image>("tab/icon").Tint(), Color::Red());
    EXPECT_EQ(At<Image>("tab/label").Tint(), Color::Blue());
    // Disabling gives back the plain tint although nothing has turned the toggle off.
    At<Toggle>("tab").SetEnabled(false);
    EXPECT_EQ(At<Image>("tab/icon").Tint(), Color::White());
}

} // namespace
} // namespace Nuvo
