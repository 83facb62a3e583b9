/*
 * Drives the vignette and the cell, celebration and idle animations in a running scene, and checks
 * tint, alpha, position and scale at chosen moments. The views come from XML written in SetUp,
 * where ids such as @main connect the behaviours to the nodes they move. Time passes when a test
 * runs the scene, mostly through RunSeconds, so the order of requests and waits is what matters in
 * each test. A check that directly follows a request sees only what the request did at once.
 */
#include "engine/assets/assets.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/data/instantiate.h"
#include "engine/render/renderer.h"
#include "game/common/scenes/vignette_controller.h"
#include "game/common/ui/animations/cell_animations.h"
#include "game/common/ui/animations/research_detail_animation_behaviour.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

class AnimationsTest : public JourneyTest {
protected:
    // The base SetUp runs last, so both views are already written when it starts.
    void SetUp() override {
        WriteData("views/house.xml", R"(<Node>
            <Node name="A">
              <SpriteRenderer sprite="emoji:🏠"/>
              <Node name="Bed"><SpriteRenderer sprite="emoji:🛏"/></Node>
              <Node name="Glow"><QuadRenderer enabled="false"/></Node>
            </Node>
            <Node name="B"><SpriteRenderer sprite="emoji:🏡"/></Node>
            <Node name="Guest"><SpriteRenderer sprite="emoji:🧍" material="Home/Figure"/></Node>
          </Node>)");
        // The research and errand behaviours share the main group, title, banner and icon. Each
        // has to put them back, or the other would start from a wrong look.
        WriteData("views/animated.xml", R"(<Dialog title="Animated">
            <Button name="Swell" label="Press Me"><ButtonAnimationBehaviour/></Button>
            <Node id="cell" name="Cell" height="160">
              <ResearchCellAnimationBehaviour mainCanvasGroup="@main" titleCanvasGroup="@title" rarityRectTransform="@banner"
                                              researchIconTransform="@icon" completeIconTransform="@tick"/>
              <ErrandCellAnimationBehaviour content="@rewards" mainCanvasGroup="@main" titleCanvasGroup="@title"
                                            rarityRectTransform="@banner" rewardGroupRectTransform="@rewards"
                                            rewardsInitialPositionTransform="@icon"/>
              <Node id="main" name="Main" anchor="stretch">
                <CanvasGroup/>
                <Shape id="banner" name="Banner" anchor="stretch_left" width="120"/>
                <Text id="title" text="Masonry"><CanvasGroup/></Text>
                <Icon id="icon" name="Icon" sprite="emoji:🔬" anchor="left"/>
                <Icon id="tick" sprite="emoji:✅"/>
                <Node id="rewards" name="Rewards" anchor="center"><Node/><Icon name="First"/><Icon name="Last"/></Node>
              </Node>
            </Node>
            <Node id="party" name="Party" anchor="stretch">
              <CanvasGroup/>
              <ResearchDetailAnimationBehaviour mainCanvasGroup="@self" descriptionText="@words" tapToContinueText="@tap"
                  researchIconCanvasGroup="@prize" researchIconTransform="@prize" glowImage="@prize" nameplate="@words"
                  researchIconTargetPosition="0 100" researchIconTargetScale="2 2"/>
              <Icon id="prize" name="Prize" sprite="emoji:🏆"><CanvasGroup/></Icon>
              <Text id="words" text="Done"><CanvasGroup/></Text>
              <Text id="tap" text="Tap to continue"/>
            </Node>
            <Icon id="bell" name="Bell" sprite="emoji:🔔" anchor="center">
              <ShakeIconAnimation contentContainer="@bell" shakeMaxRotation="0 0 20" shakeMinRotation="0 0 -20"
                                  intervalTime="0.1" rotationDuration="0.2"/>
              <ShineJumpAnimation transformAnimation="@bell" intervalTime="0" shineTransform="@shine"
                                  shineTargetPosition="30 0 0" shineMoveDuration="0.1"/>
              <Node id="shine" name="Shine"/>
            </Icon>
          </Dialog>)");
        JourneyTest::SetUp();
    }

    static Handle<SceneNode> Place(const std::string& address) { return Assets::Instantiate(address); }
    static VignetteController& Vignette() { return VignetteController::Instance(); }

    /// Returns 0 for a node that is fully dimmed, and 1 for one that isn't dimmed at all.
    static float Brightness(const Handle<SceneNode>& node) {
        const Ref<Material> material = node->GetComponent<Renderer>()->SharedMaterial();
        const char* property = VignetteController::GLOBAL_COLOR_PROPERTY;
        // A node without a material, or with one that lacks the property, is judged by the
        // scene-wide tint.
        const Color tint =
            material && material->HasProperty(property) ? material->GetColor(property) : Material::SceneTint();
        // Maps red from [dimRed, 1] to [0, 1]. dimRed is 140 / 255, about 0.549, so a red of 0.775
        // gives 0.5. Rounding to hundredths lets the tests compare for equality although the tints
        // are floats.
        return std::round((tint.r - dimRed) / (1 - dimRed) * 100) / 100;
    }

    static constexpr float dimRed = 0x8C / 255.0f;
};

TEST_F(AnimationsTest, TheFocusedRoomAloneStaysBrightHoweverQuicklyTheFocusMoves) {
    const Handle<SceneNode> vignette = Place("Core/Vignette");
    const Handle<SceneNode> house = Place("House");
    const Handle<SceneNode> a = house->Find("A"), bed = house->Find("A/Bed"), b = house->Find("B");
    // Lets the fades finish before it reads the nodes. Bed is a child of A, so its value tells
    // whether a focus reaches the whole subtree.
    const auto brightnessAtRest = [&] {
        RunSeconds(0.5);
        return std::array{Brightness(a), Brightness(bed), Brightness(b)};
    };
    using Shades = std::array<float, 3>;

    Vignette().Focus(*a);
    EXPECT_EQ(brightnessAtRest(), (Shades{1, 1, 0}));
    Vignette().Focus(*b);
    RunSeconds(0.1);
    // The product is above 0 only while neither room is fully dimmed.
    EXPECT_GT(Brightness(a) * Brightness(b), 0) << "they cross-fade";
    // Bed is inactive when the focus returns to A and becomes active only after the request, so it
    // must get its tint although it was hidden at that moment.
    bed->SetActive(false);
    Vignette().Focus(*a);
    bed->SetActive(true);
    EXPECT_EQ(brightnessAtRest(), (Shades{1, 1, 0})) << "what appears in it is bright, too";
    // The copy is made from B while B is dimmed, and it is placed under A. Include brightens it
    // without a frame in between. The same call for B changes nothing, because B is outside the
    // focused room.
    const Handle<SceneNode> addedNode = Instantiate(*b, a.Get());
    Vignette().Include(*addedNode);
    Vignette().Include(*b);
    EXPECT_EQ(Brightness(addedNode), 1);
    EXPECT_EQ(Brightness(b), 0);

    const Handle<Renderer> glow = house->Find("A/Glow")->GetComponent<Renderer>();
    const Ref<Material> guest = house->Find("Guest")->GetComponent<Renderer>()->SharedMaterial();
    // The path is relative to the focused room. A local focus dims the rest of that room as well,
    // hence 0 for A but 1 for its child.
    Vignette().FocusOnLocal("Bed");
    Vignette().ShowLocalHighlight(glow, /*pulsate=*/true);
    EXPECT_EQ(brightnessAtRest(), (Shades{0, 1, 0}));
    EXPECT_EQ(guest->GetColor().a, 0) << "who could hide the bed";
    RunSeconds(0.3);
    // The highlight has been on for 0.8 s by now, including the 0.5 s in brightnessAtRest. A
    // change to either wait also changes the alpha to expect from the pulse.
    EXPECT_NEAR(glow->SharedMaterial()->GetColor().a, 0.4f, 0.05f);
    Vignette().UnfocusFromLocal();
    EXPECT_EQ(brightnessAtRest(), (Shades{1, 1, 0}));
    EXPECT_EQ(guest->GetColor().a, 1);
    EXPECT_FALSE(glow->IsEnabled());

    // No frame runs between the two calls, so the fade towards B has to be given up before it has
    // begun. Otherwise A would end up dimmed.
    Vignette().Focus(*b);
    Vignette().Unfocus();
    EXPECT_EQ(brightnessAtRest(), (Shades{1, 1, 1}));
    // No room is focused yet, so the request for Bed has to be kept until Focus(*a) provides the
    // room to look in.
    Vignette().FocusOnLocal("Bed");
    Vignette().Focus(*a);
    EXPECT_EQ(brightnessAtRest(), (Shades{0, 1, 0})) << "asked for before the camera had come";
    Vignette().UnfocusFromLocal();

    Vignette().InstantFocus(*a);
    // Bed disappears while it belongs to the focused room, so the next fade has to cope with a
    // node that is gone.
    bed->DestroyImmediately();
    Vignette().Focus(*b);
    RunSeconds(0.5);
    // The scene tint is global and outlives the vignette. Without a reset to white, whatever is
    // drawn later would keep the dimmed colour.
    vignette->DestroyImmediately();
    EXPECT_EQ(Material::SceneTint(), Color::White());
}

TEST_F(AnimationsTest, TheCircleReachesItsControlBeforeItLeavesWhateverTheRoomsDo) {
    const Handle<CanvasGroup> overlay = Place("Core/Vignette")->GetComponentInChildren<CanvasGroup>();
    Present({"Animated", "dialog"});
    const SceneNode& button = player.Find("Swell");

    Vignette().FocusObject(button);
    RunSeconds(0.5);
    player.SaveScreenshot("vignette");
    // Measured after the circle has come to rest. The tap check then shows that the overlay does
    // not block the control inside it.
    const Rect highlightRect = Vignette().CurrentHighlightRect();
    EXPECT_NEAR(highlightRect.height, 88, 0.5f);
    EXPECT_TRUE(player.CanTap("Swell"));

    // All three requests come before the next frame. The overlay is still opaque after 0.4 s and
    // gone after 0.7 s, so the early clear waits for the circle to arrive, and the focus on a room
    // does not cut that short.
    Vignette().FocusObject(button);
    Vignette().ClearObjectFocus();
    Vignette().Focus(*Place("House"));
    RunSeconds(0.4);
    EXPECT_EQ(overlay->Alpha(), 1);
    RunSeconds(0.3);
    EXPECT_EQ(overlay->Alpha(), 0);
}

TEST_F(AnimationsTest, CellsPlayToTheirEndAndComeBackAsTheyWere) {
    const SceneNode& view = Present({"Animated", "dialog"})->Node();
    const auto research = view.GetComponentInChildren<ResearchCellAnimationBehaviour>();
    const auto errand = view.GetComponentInChildren<ErrandCellAnimationBehaviour>();
    SceneNode& cell = research->Node();
    // Combines the values that the animations change, so that one comparison tells whether the
    // cell is back to normal.
    const auto appearance = [&] {
        const Handle<SceneNode> main = cell.Find("Main");
        return std::array{main->LocalPosition().x, main->GetComponent<CanvasGroup>()->Alpha(),
                          RectTransform::Of(*main->Find("Banner"))->Width(), main->Find("Icon")->LocalPosition().x};
    };
    const auto initialAppearance = appearance();

    // The first pass hides the cell right after the second play, the other one after the animation
    // has ended. Hiding must restore the look in both cases, because the end state differs from
    // the initial one, too.
    for (const bool isCutShort : {true, false}) {
        research->PlayFinishOnGoingAnimation();
        RunSeconds(1);
        // This play begins when the first one has already moved things. If it remembered that
        // state as the one to return to, the comparison after SetActive(false) would fail.
        research->PlayFinishOnGoingAnimation();
        RunSeconds(isCutShort ? 0 : 0.7);
        EXPECT_EQ(research->IsPlaying(), isCutShort);
        EXPECT_NE(appearance(), initialAppearance);
        cell.SetActive(false);
        EXPECT_FALSE(research->IsPlaying());
        EXPECT_EQ(appearance(), initialAppearance);
        cell.SetActive(true);
    }

    // The cell goes off and on again before a frame has run. The animation must still be under way
    // 1.1 s later, with First transparent and Last visible.
    errand->PlayOnCollectAnimation();
    cell.SetActive(false);
    cell.SetActive(true);
    RunSeconds(1.1);
    EXPECT_GT(cell.Find("Main/Rewards/Last")->GetComponent<Image>()->Alpha(), 0);
    EXPECT_EQ(cell.Find("Main/Rewards/First")->GetComponent<Image>()->Alpha(), 0);
    EXPECT_FALSE(errand->AnimationEnded());
    // Hiding the cell ends the animation early, so AnimationEnded() is true without another frame.
    cell.SetActive(false);
    EXPECT_TRUE(errand->AnimationEnded());
    EXPECT_EQ(appearance(), initialAppearance);
}

TEST_F(AnimationsTest, ACelebrationEndsWithItsPromptAndIdleAnimationsGoOn) {
    const SceneNode& view = Present({"Animated", "dialog"})->Node();
    const auto party = view.GetComponentInChildren<ResearchDetailAnimationBehaviour>();
    // Both celebrations run on the same object. The first check of the second pass also proves
    // that TapToContinue has hidden the prompt again.
    for (const auto play : {&ResearchDetailAnimationBehaviour::PlayDefaultCelebrationAnimation,
                            &ResearchDetailAnimationBehaviour::PlaySpecialCelebrationAnimation}) {
        EXPECT_FALSE(player.Sees("Tap to continue"));
        std::invoke(play, *party);
        RunSeconds(4);
        EXPECT_TRUE(player.Sees("Tap to continue"));
        // The XML sets the target to y = 100, and the check accepts 99.5 to 150.5, so the prize
        // may be up to about 50 above its target. Its scale is 1 again by then, although the
        // target scale is 2.
        EXPECT_NEAR(party->Node().Find("Prize")->LocalPosition().y, 125, 25.5f);
        EXPECT_EQ(party->Node().Find("Prize")->LocalScale(), Vector3::One());
        party->TapToContinue();
    }

    const SceneNode& bell = player.Find("Bell");
    const SceneNode& button = player.Find("Swell");
    player.input.Press(InputDriver::PointOf(button));
    bool turned = false, shone = false, swelled = false;
    // Looks 20 times, 0.05 s apart, and remembers what it has seen, because a single look could
    // fall on a moment of rest. After this second the button must have its normal size again.
    for (int step = 0; step < 20; ++step, RunSeconds(0.05)) {
        turned |= bell.LocalEulerAngles() != Vector3();
        shone |= bell.Find("Shine")->LocalPosition().x < 30;
        swelled |= button.LocalScale().x > 1;
    }
    EXPECT_TRUE(turned && shone && swelled);
    EXPECT_EQ(button.LocalScale(), Vector3::One());
}

} // namespace
} // namespace Pellory
