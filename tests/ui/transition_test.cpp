/*
 * Runs transition actions on a single view, without a view manager, and checks what they do to its
 * alpha, position and scale. The fixture builds a hidden view beneath a canvas and logs the start
 * and end callbacks of an action in `calls`. The tests start actions, let frames or seconds pass,
 * and often start the next action while one still runs, so the order of the log matters as much as
 * the final values.
 */
#include "audio/base_audio_controller.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/render/material.h"
#include "engine/render/quad_renderer.h"
#include "engine/sound/sound_engine.h"
#include "tests/engine/canvas_fixture.h"
#include "ui/transitions/transition_actions.h"
#include "ui/utility/renderer_extension.h"
#include "ui/views/view_controller.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;
using enum TransitionType;

class TransitionTest : public EngineTest {
protected:
    static constexpr Vector2 home{10, 20};

    TransitionTest() {
        rect->SetSizeDelta({600, 800});
        rect->SetAnchoredPosition(home);
        view->SetVisible(false);
    }

    void Start(ITransitionAction& action, TransitionType type) {
        // The callbacks can run after this method has returned, so they copy `type` rather than
        // refer to it.
        action.Invoke(
            type, *view, {0, 0, 1080, 1920}, [=, this] { calls.push_back("will " + EnumName(type)); },
            [=, this] { calls.push_back("did " + EnumName(type)); });
    }

    Handle<Canvas> layer = SceneNode::Create("Layer")->AddComponent<Canvas>();
    Handle<RectTransform> rect = RectTransform::Create("View", &layer->Node());
    Handle<ViewController> view = rect->Node().AddComponent<ViewController>();
    std::vector<std::string> calls;
};

TEST_F(TransitionTest, AnInterruptedFadeFinishesBeforeTheNextStartsAndOnlyComingAndGoingSound) {
    SceneNode::Create("Audio")->AddComponent<BaseAudioController>();
    const auto fade = New<TransitionActionAlpha>();
    fade->presentAudioEvent = "interface.transition.slide_in";
    Start(*fade, Present);
    EXPECT_TRUE(view->IsVisible());
    EXPECT_EQ(view->RootCanvasGroup().Alpha(), 0);
    RunFrames(2);
    Start(*fade, Reveal);
    Start(*fade, Dismiss);
    EXPECT_EQ(view->RootCanvasGroup().Alpha(), 1);
    EXPECT_EQ(SoundEngine::AudibleInstances().size(), 1u);
    RunSeconds(0.4);
    EXPECT_EQ(view->RootCanvasGroup().Alpha(), 0);
    // The start callback of a new transition comes before the end callback of the one it
    // interrupts: Reveal begins, and only then is Present reported as done.
    EXPECT_THAT(calls,
                ElementsAre("will Present", "will Reveal", "did Present", "will Dismiss", "did Reveal", "did Dismiss"));
}

TEST_F(TransitionTest, SlidesTravelTheirWayAndAlwaysEndAtHome) {
    const auto slide = New<TransitionActionSlide>();
    const auto edge = New<TransitionActionEdge>();
    edge->edge = ScreenEdge::Top;
    slide->coverTweenSetting = {.easeMethod = Ease::Linear, .duration = 1};
    const std::pair<Ref<ITransitionAction>, TransitionType> shows[] = {
        {slide, Present}, {slide, Reveal}, {edge, Present}};
    const Vector2 travels[] = {{1080, 0}, {-1080, 0}, {0, 880}};
    // Each slide starts three frames after the one before it. Its offset is measured from home,
    // not from wherever that one had got to: the second begins at x = 10 - 1080 = -1070.
    for (size_t i = 0; i < std::size(shows); ++i) {
        Start(*shows[i].first, shows[i].second);
        EXPECT_THAT(rect->AnchoredPosition(), IsNear(home + travels[i])) << i;
        RunFrames(3);
    }
    Start(*slide, Cover);
    RunSeconds(0.5);
    EXPECT_THAT(rect->AnchoredPosition(), IsNear(home - Vector2{540, 0}));
    RunSeconds(0.6);
    EXPECT_EQ(rect->AnchoredPosition(), home);
}

TEST_F(TransitionTest, AScaleOvershootsFollowsACurveAndReportsEvenWhenItsViewIsDestroyed) {
    const auto scale = New<TransitionActionScale>();
    scale->coverTweenSetting = {.useCurve = true, .curve = AnimationCurve::Linear(0, 0, 0.5f, 1)};
    Start(*scale, Present);
    RunSeconds(0.25);
    EXPECT_GT(rect->Node().LocalScale().x, 1);
    Start(*scale, Cover);
    // The last key of the curve is at 0.5 seconds and sets the length of the tween: after 0.45
    // seconds Cover isn't reported yet, after 0.55 the view has its final scale.
    RunSeconds(0.45);
    EXPECT_EQ(calls.back(), "did Present");
    RunSeconds(0.1);
    EXPECT_EQ(rect->Node().LocalScale(), (Vector3{0.01f, 0.01f, 1}));

    Start(*scale, Reveal);
    rect->Node().DestroyImmediately();
    RunFrames(2);
    EXPECT_EQ(calls.back(), "did Reveal");
}

TEST_F(TransitionTest, ARendererFadesWithoutTouchingTheMaterialItShared) {
    const auto shared = New<Material>();
    const Handle<Renderer> renderer = SceneNode::Create("Wall")->AddComponent<QuadRenderer>();
    renderer->SetSharedMaterial(shared);
    RendererExtension::FadeOut(*renderer, 0.2f, [this] { calls.push_back("faded"); });
    RunSeconds(0.5);
    // The fade has given the renderer a material of its own, so this is no longer the one that the
    // test has set.
    EXPECT_EQ(renderer->SharedMaterial()->GetColor().a, 0);
    EXPECT_EQ(shared->GetColor().a, 1);
    EXPECT_THAT(calls, ElementsAre("faded"));
}

} // namespace
} // namespace Nuvo
