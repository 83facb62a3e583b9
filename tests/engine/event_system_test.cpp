/*
 * Tests how simulated presses, drags, mouse moves, keys and wheel turns reach controls, gesture
 * recognizers and colliders. Probe components and watched recognizers append lines to one shared
 * log, and the tests compare it with the expected calls in their expected order. An InputDriver
 * feeds the input and runs a frame after each step, so a step has been handled before the next one
 * begins. TakeLog empties the log, so an expectation covers only what has happened since the log
 * was last taken.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/controls/button.h"
#include "engine/input/event_system.h"
#include "engine/input/gestures.h"
#include "engine/physics/physics.h"
#include "tests/engine/canvas_fixture.h"
#include "tests/engine/input_driver.h"
#include "tests/support/log_capture.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Lines = std::vector<std::string>;

// The tests rely on nodes without an offset being centred here. A node of size 400 then spans 175
// to 575 horizontally, so `outside` misses it.
constexpr Vector2 middle{375, 667};
constexpr Vector2 outside{20, 20};

// Only borrows the log, which belongs to the fixture. That works because TearDown shuts the engine
// down, and the components with it, before the fixture's members are destroyed.
struct Probe : Component {
    explicit Probe(Lines* eventLog) : eventLog(eventLog) {}
    void Log(const std::string& what) { eventLog->push_back(Name() + " " + what); }
    Lines* eventLog;
};

struct PressProbe : Probe, IPressHandler, IClickHandler {
    using Probe::Probe;
    void OnPointerDown(const PointerEvent&) override { Log("down"); }
    void OnPointerUp(const PointerEvent&) override { Log("up"); }
    void OnPointerClick(const PointerEvent&) override { Log("click"); }
};

struct DragProbe : Probe, IDragHandler {
    using Probe::Probe;
    void OnPotentialDrag(const PointerEvent&) override { Log("potential"); }
    void OnBeginDrag(const PointerEvent&) override { Log("begin"); }
    void OnDrag(const PointerEvent&) override { Log("drag"); }
    void OnEndDrag(const PointerEvent&) override { Log("end"); }
};

struct HoverProbe : Probe, IHoverHandler {
    using Probe::Probe;
    void OnPointerEnter(const PointerEvent&) override { Log("enter"); }
    void OnPointerExit(const PointerEvent&) override { Log("exit"); }
};

class EventSystemTest : public CanvasTest {
protected:
    void SetUp() override {
        // Item has no image of its own, but Icon inside it does. So a press on Item lands on its
        // child and has to bubble up. Cover would stretch over everything, and stays inactive
        // until a test needs it.
        Show(R"(<Canvas/>
            <Node name="Panel"><RectTransform size="400"/><Image/><CanvasGroup/>
              <Node name="Item"><RectTransform size="200"/><Node name="Icon"><Image/></Node></Node>
            </Node>
            <Node name="Cover" active="false"><RectTransform anchor="stretch"/><Image/></Node>)");
    }

    template <class T>
    Handle<T> Listen(std::string_view name) {
        return NodeNamed(name).AddComponent<T>(&eventLog);
    }
    // Hands out the lines so far and leaves an empty log. Tests also call it just to forget the
    // lines of their preparations.
    Lines TakeLog() { return std::exchange(eventLog, {}); }

    Lines eventLog;
    InputDriver input{[this] { RunFrames(); }};
};

TEST_F(EventSystemTest, APressBubblesToTheNearestEnabledHandlerAndClicksOnlyWhereItBegan) {
    Listen<PressProbe>("Panel");
    const Handle<PressProbe> item = Listen<PressProbe>("Item");
    input.Tap(middle);
    EXPECT_THAT(TakeLog(), ElementsAre("Item down", "Item up", "Item click"));

    // The pointer is released far from Item. The handler that heard the press still hears its end,
    // but there is no click.
    input.Drag(middle, outside);
    EXPECT_THAT(TakeLog(), ElementsAre("Item down", "Item up"));

    input.Press(middle);
    // A cancelled press also ends with "up", so that a handler doesn't stay pressed, but it must
    // not click.
    Input::CancelPresses();
    RunFrames();
    EXPECT_THAT(TakeLog(), ElementsAre("Item down", "Item up"));

    // Panel is now the nearest enabled handler above Icon. The half second passes first because
    // another handler now answers at the point of the recent taps, and a quick tap there could be
    // rejected.
    item->SetEnabled(false);
    RunSeconds(0.5);
    input.Tap(middle);
    EXPECT_THAT(TakeLog(), ElementsAre("Panel down", "Panel up", "Panel click"));
}

TEST_F(EventSystemTest, WhatTakesAControlsPlaceIsDeafToAHastySecondTap) {
    Show(R"(<Canvas/><Node name="Help"><RectTransform size="200"/><Image/></Node>
        <Node name="Gems" active="false"><RectTransform size="200"/><Image/></Node>)");
    Listen<PressProbe>("Help");
    Listen<PressProbe>("Gems");
    input.Tap(middle);
    input.Tap(middle);
    // Simulates a server that takes two seconds to answer. Only then does another control replace the first one.
    RunSeconds(2);
    NodeNamed("Help").SetActive(false);
    NodeNamed("Gems").SetActive(true);
    // While the control stays the same, a quick second tap is a click of its own.
    EXPECT_EQ(std::ranges::count(TakeLog(), "Help click"), 2);

    // The two seconds before the swap don't help: Gems has only just taken the place of Help. This
    // tap is about 10 units away from the last one, which still counts as the same place.
    input.Tap(middle + Vector2{9, -5});
    RunSeconds(0.3);
    input.Tap(middle);
    EXPECT_THAT(TakeLog(), IsEmpty());
    // Some 0.3 seconds after the swap, a tap was still rejected. After another 0.3 seconds, the
    // new control accepts one.
    RunSeconds(0.3);
    input.Tap(middle);
    EXPECT_THAT(TakeLog(), ElementsAre("Gems down", "Gems up", "Gems click"));
}

TEST_F(EventSystemTest, AFingerThatSlipsHasTappedTooUnlessItDragsAList) {
    Show(R"(<Canvas/><Node name="List"><Node name="Help"><RectTransform size="200"/><Image/></Node>
        <Node name="Gems" active="false"><RectTransform size="200"/><Image/></Node></Node>)");
    Listen<PressProbe>("Help");
    Listen<PressProbe>("Gems");
    const auto slip = [&] {
        // Moving by 20 units is enough to start a drag if a parent handles drags. Without such a
        // parent, the press still ends in a click.
        constexpr Vector2 slipped = middle + Vector2{20, 0};
        input.Press(middle);
        input.MoveTo(slipped);
        input.Release(slipped);
    };
    const auto swap = [&](const std::string& gone, const std::string& next) {
        NodeNamed(gone).SetActive(false);
        NodeNamed(next).SetActive(true);
        RunFrames();
    };
    slip();
    EXPECT_THAT(TakeLog(), ElementsAre("Help down", "Help up", "Help click"));
    swap("Help", "Gems");
    // Both the slipped press and the plain tap come too soon after the swap, so Gems must hear
    // neither of them, not even "down".
    slip();
    input.Tap(middle);
    EXPECT_THAT(TakeLog(), IsEmpty());

    RunSeconds(0.5);
    // From here on, the same slip drags the list, so it doesn't count as a tap. That is why Help
    // accepts a tap right after the swap. The log also holds lines of the drag, so the check only
    // looks for the click.
    Listen<DragProbe>("List");
    slip();
    swap("Gems", "Help");
    input.Tap(middle);
    EXPECT_THAT(TakeLog(), testing::Contains("Help click"));
}

TEST_F(EventSystemTest, TheSameButtonOfTheNextRowHearsAllButADoubleTap) {
    std::string rows = R"(<Canvas/><Node name="List"><RectTransform size="200"/>)";
    // Only row 0 starts out active. The loop below hides one row and shows the next in the same
    // place, as when a player claims one reward after another.
    for (int row = 0; row < 4; ++row)
        rows += Format(R"(<Node name="Row {0}" active="{1}"><RectTransform size="200"/><Image/>
                              <Node><Component of="Text" text="Accept" raycastTarget="false"/></Node></Node>)",
                       row, row == 0);
    Show(rows + R"(</Node><Node name="Page" active="false"><RectTransform size="200"/><Image/>
                       <Node><Component of="Text" text="Accept" raycastTarget="false"/></Node></Node>)");
    Listen<DragProbe>("List");
    Listen<PressProbe>("Page");
    for (int row = 0; row < 4; ++row)
        Listen<PressProbe>(Format("Row {0}", row));
    for (int row = 0; row < 3; ++row) {
        input.Tap(middle);
        // The swap comes 0.05 seconds after the tap. A tap 0.15 seconds after the swap is still
        // taken for a double tap and rejected. After another 0.15 seconds, the next round's tap on
        // the same row has to click.
        RunSeconds(0.05);
        NodeNamed(Format("Row {0}", row)).SetActive(false);
        NodeNamed(Format("Row {0}", row + 1)).SetActive(true);
        EXPECT_EQ(std::ranges::count(TakeLog(), Format("Row {0} click", row)), 1);
        RunSeconds(0.15);
        input.Tap(middle);
        // Looks only for clicks, because List may log its own lines when a press bubbles up to it.
        EXPECT_THAT(TakeLog(), testing::Not(testing::Contains(testing::EndsWith("click"))));
        RunSeconds(0.15);
    }
    // Now another button appears where the player has just tapped. It has the same text as the buttons in the list, but
    // may do something else, because it isn't in the list. So taps on it must be rejected for a longer time.
    NodeNamed("Page").SetActive(true);
    // A row of the list would accept a tap after this time, as the loop has shown, but Page must
    // not.
    RunSeconds(0.4);
    input.Tap(middle);
    EXPECT_THAT(TakeLog(), testing::Not(testing::Contains("Page click")));
}

TEST_F(EventSystemTest, ATapOnNothingIsAFirstTapToo) {
    Show(R"(<Canvas/><Node name="Gems" active="false"><RectTransform size="200"/><Image/></Node>)");
    Listen<PressProbe>("Gems");
    // Nothing is there to handle this tap, yet its place and time must be remembered.
    input.Tap(middle);
    NodeNamed("Gems").SetActive(true);
    RunFrames();
    input.Tap(middle);
    EXPECT_THAT(TakeLog(), IsEmpty());
    // The second tap was rejected, because it hit the same point as the first one. A tap on another part of the control
    // is accepted.
    input.Tap(middle + Vector2{-90, 90});
    // The tap was 90 units off the middle in both directions. That is still inside the control,
    // which reaches 100 units each way.
    EXPECT_THAT(TakeLog(), ElementsAre("Gems down", "Gems up", "Gems click"));

    // Usually, taps on a control that has just appeared are rejected for a moment. After the player has dragged the
    // world, such a tap is accepted immediately.
    const Ref<PanRecognizer> pan = New<PanRecognizer>();
    Gestures::Add(pan);
    NodeNamed("Gems").SetActive(false);
    RunFrames();
    input.Drag(middle, outside);
    NodeNamed("Gems").SetActive(true);
    RunFrames();
    input.Tap(middle);
    EXPECT_THAT(TakeLog(), ElementsAre("Gems down", "Gems up", "Gems click"));
}

TEST_F(EventSystemTest, ANeighbourThatStaysHearsABriskTap) {
    Show(R"(<Canvas/><Node name="Claimed"><RectTransform size="80"/><Image/></Node>
        <Node name="Next"><RectTransform size="80" offset="90 0"/><Image/></Node>)");
    Listen<PressProbe>("Claimed");
    Listen<PressProbe>("Next");
    input.Tap(middle);
    NodeNamed("Claimed").SetActive(false);
    RunFrames();
    TakeLog();
    // Claimed reaches 40 units to the right of the middle, and Next covers 50 to 130, so this
    // point is on Next. Next was there before the first tap, so it has to answer at once although
    // its neighbour has just vanished.
    input.Tap(middle + Vector2{80, 10});
    EXPECT_THAT(TakeLog(), ElementsAre("Next down", "Next up", "Next click"));
}

TEST_F(EventSystemTest, ADragAboveTakesOverAPressOncePastTheThreshold) {
    Listen<DragProbe>("Panel");
    Listen<PressProbe>("Item");
    // Five units are below the drag threshold: Panel hears of a potential drag, but the press
    // remains a click on Item.
    input.Drag(middle, middle + Vector2{5, 0});
    EXPECT_THAT(TakeLog(), ElementsAre("Item down", "Panel potential", "Item up", "Item click"));

    input.Press(middle);
    input.MoveTo(middle + Vector2{30, 0});
    input.Release(middle + Vector2{30, 0});
    // Once the drag begins, Item hears "up" before the first "drag", and gets no click. So a
    // control inside a list isn't triggered by scrolling.
    EXPECT_THAT(TakeLog(),
                ElementsAre("Item down", "Panel potential", "Panel begin", "Item up", "Panel drag", "Panel end"));
}

TEST_F(EventSystemTest, HoveringFollowsTheMouseTheSceneAndALiftedFinger) {
    Listen<HoverProbe>("Panel");
    Listen<HoverProbe>("Item");
    input.MoveTo(middle);
    // This point is 150 units from the middle: outside Item, which reaches 100, but still inside
    // Panel, which reaches 200. So only Item is left.
    input.MoveTo(middle + Vector2{150, 0});
    EXPECT_THAT(TakeLog(), ElementsAre("Item enter", "Panel enter", "Item exit"));

    // The mouse rests while Panel moves away. Its right edge is now 100 units from the middle, and
    // the mouse is at 150, so the next frame has to notice the exit.
    NodeNamed("Panel").SetLocalPosition({-100, 0, 0});
    RunFrames();
    EXPECT_THAT(TakeLog(), ElementsAre("Panel exit"));

    // The moved Panel still covers the middle. A finger that has been lifted is nowhere, so
    // hovering ends with the release, without any further movement.
    input.Press(middle, 3);
    input.Release(middle, 3);
    EXPECT_THAT(TakeLog(), ElementsAre("Panel enter", "Panel exit"));
}

TEST_F(EventSystemTest, AButtonAnswersTapsAndEnterOnlyWhileItCanBeUsedAndReached) {
    const Handle<Button> button = NodeNamed("Item").AddComponent<Button>();
    int clicks = 0;
    button->onClick.Add([&] { ++clicks; });
    input.Press(middle);
    EXPECT_EQ(button->CurrentState(), SelectionState::Pressed);
    input.Release(middle);
    // The tap has also selected the button, so Enter activates it for the second click.
    input.PressKey(Key::Enter);
    EXPECT_EQ(clicks, 2);

    // Covers the button but leaves it active. Neither Enter nor a tap may get through, and
    // afterwards nothing is selected.
    root->Find("Cover")->SetActive(true);
    input.PressKey(Key::Enter);
    input.Tap(middle);
    EXPECT_FALSE(EventSystem::Selected());
    root->Find("Cover")->SetActive(false);
    // The button itself isn't changed: the group on its parent disables it.
    Get<CanvasGroup>("Panel").SetInteractable(false);
    input.Tap(middle);
    EXPECT_EQ(button->CurrentState(), SelectionState::Disabled);
    EXPECT_EQ(clicks, 2);
}

TEST_F(EventSystemTest, AHeldKeyIsPressedOnce) {
    const Handle<Button> button = NodeNamed("Item").AddComponent<Button>();
    int clicks = 0;
    button->onClick.Add([&] { ++clicks; });
    button->Select();
    // Feeds the key once as a new press and twice as repeats from holding it down. Only the first
    // may click.
    for (const bool isRepeat : {false, true, true}) {
        Input::FeedKey(Key::Enter, false, false, isRepeat);
        RunFrames();
    }
    EXPECT_EQ(clicks, 1);
}

TEST_F(EventSystemTest, SurvivesAHandlerThatDestroysItsNodeAndThrows) {
    LogCapture log;
    Listen<PressProbe>("Panel");
    NodeNamed("Item").AddComponent<Button>()->onClick.Add([&] {
        // The button is destroyed while its own click is being delivered, and then the exception
        // passes through the same call. The event system must log one error and go on working.
        NodeNamed("Item").DestroyImmediately();
        throw InvalidOperationError("broken");
    });
    input.Tap(middle);
    EXPECT_THAT(log.TakeErrors(), testing::SizeIs(1));
    RunSeconds(0.6);
    input.Tap(middle);
    // The log hasn't been taken before, so this also shows that Panel heard nothing of the first
    // tap.
    EXPECT_THAT(TakeLog(), ElementsAre("Panel down", "Panel up", "Panel click"));
}

class PhysicsTest : public CanvasTest {
protected:
    void SetUp() override {
        // Near is turned by 90 degrees and doubled, so its long side reaches from -3 to 3 along z.
        // Far covers 3 to 7. Flat has its centre at x = 10 + 1 * 2 = 12, and covers 10 to 14
        // horizontally and -1 to 1 vertically.
        Show(R"(<Node name="Far" position="0 0 5"><BoxCollider size="4"/></Node>
            <Node name="Near" rotation="0 90 0" scale="2"><BoxCollider size="3 1 1"/></Node>
            <Node name="Flat" position="10 0 50" scale="2"><BoxCollider2D offset="1 0" size="2 1"/></Node>)");
    }
};

TEST_F(PhysicsTest, RaysFindTheNearestEnabledBoxOfTheirKind) {
    const Ray ray{{0, 0, -10}};
    EXPECT_THAT(Physics::Raycast(ray).value().point, IsNear(Vector3{0, 0, -3}));
    // This ray starts inside Near. A box that contains the origin of the ray isn't hit, so Far is
    // the first.
    EXPECT_EQ(Physics::Raycast(Ray()).value().collider->Name(), "Far");
    // Flat lies ahead at z = 50, but a 3D ray must ignore 2D colliders.
    EXPECT_FALSE(Physics::Raycast({{12, 0, 0}}));
    Get<BoxCollider>("Near").SetEnabled(false);
    EXPECT_EQ(Physics::Raycast(ray).value().collider->Name(), "Far");

    EXPECT_TRUE(Physics::Raycast2D({13.9f, 0.9f}));
    EXPECT_FALSE(Physics::Raycast2D({9.9f, 0}));
    // The distance is 10 - (-5) = 15 in world units. It must not depend on the length of the
    // direction, or it would be 5 here.
    EXPECT_FLOAT_EQ(Physics::Raycast2D({-5, 0}, {3, 0}).value().distance, 15);
}

class GestureTest : public EventSystemTest {
protected:
    GestureTest() {
        Watch("tap", *tap);
        Watch("pan", *pan);
        Watch("pinch", *pinch);
        // Sums up the movement, while `zoom` below multiplies the ratios, since each report holds
        // only the change since the last one.
        pan->onStateChanged.Add(
            [this] { panned += pan->State() == GestureState::Executing ? pan->Delta() : Vector2(); });
        pinch->onStateChanged.Add(
            [this] { zoom *= pinch->State() == GestureState::Executing ? pinch->ScaleMultiplier() : 1; });
    }

    void Watch(const std::string& name, GestureRecognizer& recognizer) {
        Gestures::Add(&recognizer);
        recognizer.onStateChanged.Add([this, name, &recognizer] {
            // Indexed by the number of the state, so the order must match GestureState. Executing
            // is skipped, because it would add a line for each movement.
            static constexpr std::array states{" possible", " began", "", " ended", " failed"};
            if (recognizer.State() != GestureState::Executing)
                eventLog.push_back(name + states[static_cast<int>(recognizer.State())]);
        });
    }

    Ref<TapRecognizer> tap = New<TapRecognizer>();
    Ref<PanRecognizer> pan = New<PanRecognizer>();
    Ref<PinchRecognizer> pinch = New<PinchRecognizer>();
    Vector2 panned;
    float zoom = 1;
};

TEST_F(GestureTest, TheWorldIsDeafToADoubleTapOnWhatLayOverIt) {
    Show(R"(<Canvas/><Node name="Coin"><RectTransform size="200"/><Image/></Node>)");
    Listen<PressProbe>("Coin");
    input.Tap(middle);
    NodeNamed("Coin").Destroy();
    RunSeconds(0.1);
    TakeLog();
    input.Tap(middle);
    // The pan recognizer still follows the finger, but no "tap ended" may appear.
    EXPECT_THAT(TakeLog(), ElementsAre("pan possible", "pan failed"));
    // After the coin has disappeared, taps in its place are rejected for a moment, because the player may have meant
    // the coin. This moment is over now, so taps on the world are accepted again.
    RunSeconds(0.2);
    input.Tap(middle);
    input.Tap(middle);
    EXPECT_EQ(std::ranges::count(TakeLog(), "tap ended"), 2);
}

TEST_F(GestureTest, TellsTapsPansPinchesAndTheWheelApart) {
    input.Tap(outside);
    EXPECT_THAT(TakeLog(), ElementsAre("pan possible", "tap ended", "pan failed"));

    input.Drag(outside, outside + Vector2{60, 20});
    EXPECT_THAT(TakeLog(), ElementsAre("pan possible", "tap failed", "pan began", "pan ended"));
    // The whole way counts, including the part before the pan was recognized.
    EXPECT_THAT(panned, IsNear(Vector2{60, 20}));

    // The fingers stay outside Panel, so the world gets them. Spreading them from 100 to 300 units
    // gives a zoom of 3.
    input.Pinch({375, 100}, 100, 300);
    EXPECT_THAT(TakeLog(), ElementsAre("pan possible", "pinch began", "pan failed", "pinch ended"));
    EXPECT_NEAR(zoom, 3, 0.001f);

    input.Scroll(outside, -1);
    input.Scroll(outside, -1);
    // The wheel has no release, so its gesture ends only after a pause. Both notches share one
    // gesture, and each divides the zoom by 1.1, which makes 1.21 together.
    RunSeconds(1);
    EXPECT_THAT(TakeLog(), ElementsAre("pinch began", "pinch ended"));
    EXPECT_NEAR(zoom, 3 / 1.21f, 0.001f);
}

TEST_F(GestureTest, APinchJoinsAPanOnlyWhenAllowed) {
    const auto spreadOneFinger = [&] {
        input.Press({100, 100}, 0);
        // The mouse plays the second finger. The distance to the resting finger grows from 100 to
        // 400, which would be a zoom of 4.
        input.Drag({200, 100}, {500, 100});
        input.Release({100, 100}, 0);
    };
    spreadOneFinger();
    EXPECT_EQ(zoom, 1);
    pinch->AllowSimultaneous(*pan);
    spreadOneFinger();
    EXPECT_NEAR(zoom, 4, 0.001f);
    // `panned` isn't reset between the two spreads, so this is the total of both.
    EXPECT_THAT(panned, IsNear(Vector2{300, 0}));
}

TEST_F(GestureTest, TheInterfaceKeepsWhatBeginsOnIt) {
    NodeNamed("Item").AddComponent<Button>();
    const Vector2 onPlainPanel = middle + Vector2{150, 0};
    // The button makes Item interactive, so the recognizers may hear neither a drag that begins on
    // it nor the wheel above it.
    input.Drag(middle, outside);
    input.Scroll(middle, 1);
    EXPECT_THAT(TakeLog(), IsEmpty());
    // Panel has an image but nothing that handles input, so a tap on it passes through to the
    // world.
    input.Tap(onPlainPanel);
    EXPECT_THAT(TakeLog(), testing::Contains("tap ended"));

    // With this rule, any node that is hit keeps the input, even a plain panel.
    Gestures::SetCaptureRule([](const SceneNode&) { return true; });
    input.Tap(onPlainPanel);
    EXPECT_THAT(TakeLog(), IsEmpty());
}

} // namespace
} // namespace Engine
