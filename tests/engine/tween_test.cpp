/*
 * Runs tweens frame by frame and compares the values that they set and the order of their
 * callbacks. `Slide` moves the shared node along x in a straight line, so a position tells how far
 * the tween has come. `Note` and `Noted` write the callbacks into `journal`, which the tests
 * compare as a whole, so a call too many fails as well as a missing one. Easing and curves are
 * checked first, without frames.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/math/gradient.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "tests/engine/engine_fixture.h"
#include "tests/support/log_capture.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr float tolerance = 1e-3f;

class TweenTest : public EngineTest {
protected:
    Callback<> Note(std::string text) {
        return [this, text] { journal.push_back(text); };
    }
    Tween Noted(const Tween& tween, const std::string& name) {
        return tween.OnComplete(Note(name + " complete")).OnKill(Note(name + " kill"));
    }
    // Empties the journal, so that the next check sees only what came later.
    std::vector<std::string> TakeJournal() { return std::exchange(journal, {}); }

    Tween Slide(float to, float seconds = 1) { return Tweens::MoveLocalX(*node, to, seconds).WithEase(Ease::Linear); }
    float X() const { return node->LocalPosition().x; }

    Handle<SceneNode> node = SceneNode::Create("Node");
    std::vector<std::string> journal;
};

TEST(Easing, EveryEaseRunsFromItsStartToItsEndWithoutAJump) {
    for (const Ease ease : EnumValues<Ease>()) {
        // Compares neighbouring values in steps of a thousandth; a difference above 0.05 counts as
        // a jump.
        for (int i = 0; i < 1000; ++i)
            ASSERT_NEAR(Eased(ease, i / 1000.0f), Eased(ease, (i + 1) / 1000.0f), 0.05f) << EnumName(ease) << i;
    }
    // The first half of this ease is 8 * t^4, and 8 / 256 is 0.03125.
    EXPECT_FLOAT_EQ(Eased(Ease::InOutQuart, 0.25f), 0.03125f);
    EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_NEAR(Eased(Ease::OutBack, 0.58f), 1.1f, tolerance);
    // Halfway between the first and second time that the curve touches 1, at 1 / 2.75 and 2 /
    // 2.75, it is at the bottom of its first bounce.
    EXPECT_NEAR(Eased(Ease::OutBounce, 1.5f / 2.75f), 0.75f, tolerance);
}

TEST(Curves, AreReadFromShortTextsAndSurviveCopying) {
    // A key is a time, a value and an optional slope. The first key has no slope and takes that of
    // the line to the next, 2, which gives 3 + 2 / 8 = 3.25 in the middle.
    const auto curve = FromValue<AnimationCurve>("0 2, 1 4 0, 2 0 0");
    EXPECT_EQ(curve.Evaluate(-1), 2);
    EXPECT_EQ(curve.Evaluate(0.5f), 3.25f);
    // Between two flat keys the curve is a smooth step: a quarter of the way covers 0.15625 of the
    // fall from 4 to 0.
    EXPECT_EQ(curve.Evaluate(1.25f), 3.375f);
    EXPECT_EQ(curve.Evaluate(9), 0);
    EXPECT_EQ(FromValue<AnimationCurve>(ToValue(curve)), curve);
    EXPECT_EQ(FromValue<AnimationCurve>("in_quad").Evaluate(0.5f), 0.25f);
    // Keys have to be in order of time, and a misspelt ease is an error rather than a default.
    EXPECT_THROW(FromValue<AnimationCurve>("1 0, 0 1"), DataError);
    EXPECT_THROW(FromValue<AnimationCurve>("in_qaud"), DataError);

    // The first and last colours have no position and stand at 0 and 1. The last is blue with no
    // alpha, so at 0.75 the alpha is a half.
    const auto gradient = FromValue<Gradient>("#F00, 0.5 #00F, #00F0");
    EXPECT_EQ(gradient.Evaluate(-1), Color::Red());
    EXPECT_EQ(gradient.Evaluate(0.25f), (Color{0.5f, 0, 0.5f, 1}));
    EXPECT_EQ(gradient.Evaluate(0.75f), Color::Blue().WithAlpha(0.5f));
    EXPECT_EQ(FromValue<Gradient>(ToValue(gradient)), gradient);
}

TEST_F(TweenTest, ReadsItsStartAfterTheDelayAndCallsBackInOrder) {
    const Tween tween = Noted(Slide(10), "a").WithDelay(0.5f).OnStart(Note("start")).OnLoop(Note("loop"));
    RunSeconds(0.4);
    // Still within the delay, so the tween starts from 6. After 1 second it is halfway to 10, at
    // 8.
    node->SetLocalPosition({6, 0, 0});
    EXPECT_THAT(journal, IsEmpty());
    RunSeconds(0.6);
    EXPECT_NEAR(X(), 8, tolerance);
    RunSeconds(0.5);
    EXPECT_EQ(X(), 10);
    // Even a single pass calls `OnLoop`, before the completion.
    EXPECT_THAT(journal, ElementsAre("start", "loop", "a complete", "a kill"));
    EXPECT_FALSE(tween);
}

TEST_F(TweenTest, LoopsTurnOrRestartAndOnlyFiniteOnesComplete) {
    const Tween yoyo = Slide(10).WithLoops(2, LoopType::Yoyo).OnLoop(Note("loop"));
    RunSeconds(1.25);
    // A quarter of the way back. Completing ends the second pass, which leads to the start, and
    // makes the call for that pass too.
    EXPECT_NEAR(X(), 7.5f, tolerance);
    yoyo.Complete();
    EXPECT_EQ(X(), 0);
    EXPECT_THAT(TakeJournal(), ElementsAre("loop", "loop"));

    const Tween endless = Noted(Slide(10), "a").WithLoops(Tween::forever).GoTo(1000.25);
    RunSeconds(1);
    // An endless tween has no end to jump to, so even a completing kill leaves it at 2.5, a
    // quarter into its pass, and notes no completion.
    endless.Kill(Completing::Yes);
    EXPECT_NEAR(X(), 2.5f, tolerance);
    EXPECT_THAT(journal, ElementsAre("a kill"));
}

TEST_F(TweenTest, IsCompletedAndKilledAtOnceByIdOrTarget) {
    const Handle<RectTransform> rect = node->AddComponent<RectTransform>();
    const Handle<CanvasGroup> group = node->AddComponent<CanvasGroup>();
    Noted(Slide(10), "slide").WithDelay(5).WithId("return");
    Noted(Tweens::Resize(*rect, {1, 1}, 1), "resize");
    Noted(Tweens::Fade(*group, 0, 1), "fade");

    // Completing doesn't wait for the delay of 5 seconds. It also ends the tween, so the kill by
    // the same name finds nothing.
    EXPECT_EQ(Tweens::CompleteById("return"), 1);
    EXPECT_EQ(X(), 10);
    EXPECT_EQ(Tweens::KillById("return"), 0);
    // Finds the resize through the node of its rectangle, but not the fade, whose target is the
    // group.
    EXPECT_EQ(Tweens::KillAllOf(*node), 1);
    EXPECT_EQ(Tweens::KillAllOf(*group, Completing::Yes), 1);
    EXPECT_EQ(group->Alpha(), 0);
    EXPECT_THAT(journal, ElementsAre("slide complete", "slide kill", "resize kill", "fade complete", "fade kill"));
}

TEST_F(TweenTest, CallbacksMayStartCompleteAndKillAnything) {
    Tween current;
    current = Slide(1).OnKill([&] { current = Noted(Slide(5), "next"); });
    // The kill callback starts a new tween on the same node. The count of 1 and the live `current`
    // show that the running sweep leaves it alone.
    EXPECT_EQ(Tweens::KillAllOf(*node), 1);
    EXPECT_TRUE(current);

    const Sequence sequence = Tweens::NewSequence();
    // The sequence completes itself from inside its first step. The last callback still runs,
    // exactly once, and the kill inside `OnComplete` doesn't complete it a second time.
    sequence.AppendCallback([&] { sequence.Complete(); }).AppendInterval(5).AppendCallback(Note("last"));
    sequence.OnComplete([&] {
        sequence.Kill(Completing::Yes);
        current.Kill();
        Slide(100);
    });
    RunFrames();
    EXPECT_THAT(journal, ElementsAre("last", "next kill"));
    EXPECT_LT(X(), 0.1f) << "a tween made in the tween phase waits for the next";
    EXPECT_EQ(Tweens::Count(), 1);
}

TEST_F(TweenTest, MayCompleteItselfFromItsOwnSetterAndUpdate) {
    float lastValue = 0;
    Tween tween;
    // The setter captures `tween` by reference, because the variable gets its value only after the
    // lambda exists. Completing from inside the setter calls it again, with the end value.
    tween = Tweens::Between(0, 8, 1, [&](float value) {
        lastValue = value;
        tween.Complete();
    });
    Noted(tween, "a").OnUpdate([&] { tween.Complete(); });
    RunFrames();
    EXPECT_EQ(lastValue, 8);
    EXPECT_THAT(journal, ElementsAre("a complete", "a kill"));
}

TEST_F(TweenTest, DiesWithItsTargetAndIsDroppedSilentlyByClear) {
    Noted(Slide(10), "a").Pause();
    Noted(Tweens::NewSequence().Append(Slide(1)).WithLoops(Tween::forever), "endless");
    Tweens::NewSequence().Append(Slide(1)).AppendCallback(Note("goes on"));
    node->DestroyImmediately();
    RunSeconds(1);
    // The paused tween dies with its node. The endless sequence has lost its only step and is
    // killed, while the third one still has a callback to reach.
    EXPECT_THAT(TakeJournal(), ElementsAre("a kill", "endless kill", "goes on"));

    // Made first, so it clears the others before they can run. Clearing calls nothing back, not
    // even the kills.
    Tweens::After(0, &Tweens::Clear);
    const Tween step = Noted(Tweens::After(0, Note("late")), "step");
    Noted(Tweens::NewSequence().Append(step), "sequence");
    RunFrames(2);
    EXPECT_THAT(journal, IsEmpty());
    EXPECT_FALSE(step);
}

TEST_F(TweenTest, ASetterThatThrowsIsLoggedOnceAndEndsItsTween) {
    LogCapture log;
    Noted(Tweens::Between(0, 1, 1, [&](float) { throw ArgumentError("broken"); }), "a");
    RunFrames(3);
    // Three frames pass but only one error is logged, since the first throw ends the tween. It
    // counts as killed, not completed.
    EXPECT_THAT(log.TakeErrors(), ElementsAre(testing::HasSubstr("broken")));
    EXPECT_THAT(journal, ElementsAre("a kill"));
}

TEST_F(TweenTest, RealTimeIgnoresTheTimeScale) {
    Time::SetTimeScale(0);
    Tweens::After(0.5f, Note("game"));
    Tweens::After(0.5f, Note("real"), TimeBase::Real);
    RunSeconds(0.5);
    EXPECT_THAT(journal, ElementsAre("real"));
}

TEST_F(TweenTest, SequencePlacesItsSteps) {
    std::vector<double> starts;
    const auto step = [&](float seconds, float delay) {
        return Slide(0, seconds).WithDelay(delay).OnStart([&] { starts.push_back(Time::GameTime()); });
    };
    const double begin = Time::GameTime();
    // Appending an empty tween adds no step and no time.
    const Sequence sequence = Tweens::NewSequence().Append(step(0.5f, 0)).Append(Tween());
    // The inserted step moves from 1 to 1.5, after its delay. The joined one counts from that 1
    // and moves from 1.2 to 1.7. The interval ends at 2, and the last step waits until 3 and ends
    // at 4.
    sequence.Insert(0.8, step(0.5f, 0.2f)).Join(step(0.5f, 0.2f)).AppendInterval(0.3).Append(step(1, 1));
    EXPECT_NEAR(sequence.Duration(), 4, tolerance);
    RunFrames(240);
    // A start is seen only in a frame, so it may be off by one frame.
    const auto at = [&](double time) { return testing::DoubleNear(begin + time, frameSeconds + tolerance); };
    EXPECT_THAT(starts, ElementsAre(at(0), at(1), at(1.2), at(3)));
    EXPECT_FALSE(sequence);
}

TEST_F(TweenTest, SequenceRepeatsItsCallsAndStartValuesOnEveryPass) {
    const Sequence sequence = Tweens::NewSequence().Append(Slide(10)).AppendCallback(Note("top")).Append(Slide(4));
    sequence.WithLoops(3);
    RunSeconds(2.5);
    // Half a second into the second pass. The value is 5, so the first step began again at 0 and
    // not at the 4 where the pass before had ended.
    EXPECT_NEAR(X(), 5, tolerance);
    sequence.Complete();
    EXPECT_EQ(X(), 4);
    EXPECT_THAT(journal, ElementsAre("top", "top", "top"));
}

TEST_F(TweenTest, ScrubbingShowsBothWaysAndLeavesCallbacksForPlaying) {
    const Sequence sequence = Tweens::NewSequence().Append(Slide(10)).Append(Noted(Slide(30), "step"));
    // Going to the end of the paused sequence shows the last value but makes no calls.
    sequence.InsertCallback(0.2, Note("call")).OnComplete(Note("commit")).Pause().GoTo(2);
    RunFrames();
    EXPECT_EQ(X(), 30);
    sequence.GoTo(0.5);
    EXPECT_NEAR(X(), 5, tolerance);
    EXPECT_THAT(journal, IsEmpty());

    float camera = 0;
    // The step's own position of 0.5 has no effect: the sequence places it, and at 1.5 seconds it
    // shows 1.5.
    sequence.Insert(0, Tweens::Between(0, 2, 2, [&](float x) { camera = x; }).WithEase(Ease::Linear).GoTo(0.5)).Play();
    RunSeconds(1);
    EXPECT_NEAR(camera, 1.5f, tolerance);
    RunSeconds(0.5);
    // The call at 0.2 lies behind the point where playing began, yet it still comes, as scrubbing
    // had left it out. The step is killed only after the whole sequence has completed.
    EXPECT_THAT(journal, ElementsAre("call", "step complete", "commit", "step kill"));
}

TEST_F(TweenTest, ShapedMovesPassThroughTheirPeaksAndEndExactly) {
    const Tween punch = Tweens::PunchScale(*node, Vector3::One() * 0.1f, 0.3f, 1);
    // The middle of the punch is its peak. The end is compared exactly, so no rest of the movement
    // may stay in the scale.
    punch.GoTo(0.15);
    EXPECT_NEAR(node->LocalScale().x, 1.1f, tolerance);
    punch.Complete();
    EXPECT_EQ(node->LocalScale(), Vector3::One());

    const Tween shake = Tweens::Shake(*node, 10, 1);
    shake.GoTo(0.1);
    EXPECT_NEAR(node->LocalPosition().Magnitude(), 10, tolerance);
    shake.Complete();
    EXPECT_EQ(node->LocalPosition(), Vector3::Zero());

    const Tween jump = Tweens::JumpLocal(*node, {4, 0, 0}, 3, 2, 1);
    // Three quarters of the time is the top of the second of two jumps: x is 3 of 4, and y the
    // full height of 3.
    jump.GoTo(0.75);
    EXPECT_EQ(node->LocalPosition(), (Vector3{3, 3, 0}));
    jump.Complete();

    // Starts at x = 4, where the jump ended. Both parts of the path are equally long, so half the
    // time leads to the middle point.
    const Tween path = Tweens::MoveAlong(*node, {{5, 1, 0}, {6, 0, 0}}, 1).WithEase(Ease::Linear);
    path.GoTo(0.5);
    EXPECT_LT(Vector3::Distance(node->Position(), {5, 1, 0}), tolerance);
    path.Complete();
    EXPECT_EQ(node->Position(), (Vector3{6, 0, 0}));

    node->SetLocalEulerAngles({0, 0, 350});
    // Turns the short way through 360: half of the 40 degrees from 350 leads to 10.
    Tweens::RotateLocal(*node, Vector3{0, 0, 30}, 1).WithEase(Ease::Linear).GoTo(0.5);
    EXPECT_NEAR(node->LocalEulerAngles().z, 10, 0.01f);
}

} // namespace
} // namespace Engine
