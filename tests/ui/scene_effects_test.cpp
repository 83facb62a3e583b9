/*
 * Runs the visual components in small scenes built from markup: render textures, clipping,
 * scrolling, sorting, sprites, particles and animator hooks. A test shows a scene, changes a
 * component, lets frames pass where the effect needs them, and then reads the engine objects that
 * the component drives. Where a check follows a change with no frame between, the component has to
 * react at once.
 */
#include "engine/animation/animator.h"
#include "engine/assets/assets.h"
#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/raw_image.h"
#include "engine/particles/particle_system.h"
#include "engine/render/material.h"
#include "engine/render/render_texture.h"
#include "engine/render/renderer.h"
#include "engine/render/sprite.h"
#include "tests/support/log_capture.h"
#include "tests/ui/effects_fixture.h"
#include "ui/effects/particle_animation_hooks.h"
#include "ui/effects/particle_system_wrapper.h"
#include "ui/graphics/addressable_image_wrapper.h"
#include "ui/graphics/ui_material_renderer.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using SceneEffectsTest = EffectsTest;

TEST_F(SceneEffectsTest, APortalsTextureFollowsItsSizeOnTheScreen) {
    Show(R"(<Canvas scaleFactor="2"/><Node name="camera"><Camera id="camera"/></Node>
        <Node name="it"><RectTransform size="49.8 10"/><RawImage/><RenderTexturePortalController camera="@camera" height="64"/></Node>)");
    const Camera& camera = Get<Camera>("camera");
    // The width is 49.8 units at a scale of 2, which is 99.6 and rounds to 100 pixels. The height
    // stays at the 64 given in the markup, whatever the rect measures.
    EXPECT_EQ(camera.TargetTexture()->Size(), (Vector2Int{100, 64}));
    Get<RectTransform>("it").SetSizeDelta({20, 20});
    EXPECT_EQ(Get<RawImage>("it").GetTexture()->Size(), (Vector2Int{40, 64}));
    // Switching the portal off has to take the texture away from the camera too, or the camera
    // would go on drawing into it.
    NodeNamed("it").SetActive(false);
    EXPECT_FALSE(camera.TargetTexture());
}

TEST_F(SceneEffectsTest, AViewOwnsItsCameraAndFitsItToTheContent) {
    WriteData("views/test_camera.xml", "<Node tag='MainCamera'><Camera fieldOfView='40'/></Node>");
    Show(R"(<Canvas/><Node id="content"><RectTransform size="200"/></Node>
        <Node name="it"><RawImage/><RenderTextureController image="@self" width="50" height="100"/>
          <RenderTextureView camera="test_camera" image="@self" controller="@self" content="@content"/></Node>)");
    // The camera's own file says 40 degrees, so 62 comes from the fitting to the content.
    EXPECT_FLOAT_EQ(Camera::Main()->FieldOfView(), 62);
    EXPECT_EQ(Camera::Main()->TargetTexture().Get(), Get<RawImage>("it").GetTexture().Get());
    // The texture is 50 by 100, half as wide as it is high. Fitted to the 200 high content at that
    // shape, the rect becomes 100 by 200.
    EXPECT_EQ(Get<RectTransform>("it").Size(), (Vector2{100, 200}));
    root->DestroyImmediately();
    // The camera was created by the view and not by the scene's markup, so it must go when the
    // view goes.
    RunFrames();
    EXPECT_FALSE(Camera::Main());
}

TEST_F(SceneEffectsTest, ARendererIsClippedOnlyWhileItIsUnderAMask) {
    Show(R"(<Canvas/><Node><RectMask/><RectTransform anchor="bottom_left" size="99.5"/>
        <Node name="it"><QuadRenderer/><UIMaterialRenderer/></Node></Node>)");
    Material& material = *Get<Renderer>("it").OwnMaterial();
    // Setting these two gives the material the properties. The overlay is left out on purpose, to
    // show that the renderer writes to properties that the material has and does not add new ones.
    material.SetVector(Material::clipRectProperty, {});
    material.SetFloat(Material::grayscaleProperty, 0);
    UIMaterialRenderer& renderer = Get<UIMaterialRenderer>("it");
    // Amounts are held to 1 at the top, so 2 is stored as 1.
    renderer.SetGrayscaleAmount(2);
    renderer.SetOverlayAmount(1);
    renderer.RecalculateClipping();
    RunFrames();
    EXPECT_EQ(material.GetFloat(Material::grayscaleProperty), 1);
    EXPECT_FALSE(material.HasProperty(UIMaterialRenderer::overlayProperty));
    // The mask is 99.5 wide and the clip rect is in whole pixels, hence 100.
    EXPECT_EQ(material.GetVector(Material::clipRectProperty), (Vector4{0, 0, 100, 100}));
    EXPECT_TRUE(material.IsKeywordEnabled(Material::clipKeyword));
    // Leaving the mask must end the clipping without waiting for a frame.
    NodeNamed("it").SetParent(root);
    EXPECT_FALSE(material.IsKeywordEnabled(Material::clipKeyword));
}

// Both images share one material and so one texture offset, which cannot follow two speeds. The
// speed of the first image wins: its parts have opposite signs, as the offset does, while the 9
// and 9 of the second would move both parts the same way.
TEST_F(SceneEffectsTest, ImagesOfOneMaterialScrollAtTheSpeedOfTheFirst) {
    WriteData("settings/clouds.xml", "<Material/>");
    Show(R"(<Canvas/><ScrollingClippedImageController/>
        <Node name="a"><RawImage material="clouds"/><ScrollingClippedImageInstance image="@self" speed="1 -1"/></Node>
        <Node name="b"><RawImage material="clouds"/><ScrollingClippedImageInstance image="@self" speed="9 9"/></Node>)");
    const Material& material = *Get<RawImage>("b").GetMaterial();
    RunFrames(75);
    EXPECT_LT(Vector2::Distance(material.GetTextureOffset(), {0.25f, -0.25f}), 0.03f);
    // With no instance left active the shared material goes back to its starting offset, so the
    // scroll does not linger in it.
    NodeNamed("a").SetActive(false);
    NodeNamed("b").SetActive(false);
    RunFrames();
    EXPECT_EQ(material.GetTextureOffset(), Vector2());
}

// The sorting comes from markup in three ways: a layer for the canvas, a layer and order for the
// renderer on the same node, and an order for a renderer found by its path elsewhere in the scene.
TEST_F(SceneEffectsTest, DataOrdersWhatIsDrawn) {
    Show(R"(<Canvas/><CanvasSortingLayer layer="2"/>
        <Node name="own"><QuadRenderer/><SetSortOrder layer="3" order="7"/></Node>
        <Node name="other"><QuadRenderer/></Node>
        <Node><RendererSortingOrderController targetRenderer="@root/other" rendererSortingOrder="-4"/></Node>)");
    EXPECT_EQ(Get<Canvas>("root").SortingLayer(), 2);
    EXPECT_EQ(Get<Renderer>("own").SortingLayer(), 3);
    EXPECT_EQ(Get<Renderer>("own").SortingOrder(), 7);
    EXPECT_EQ(Get<Renderer>("other").SortingOrder(), -4);
}

TEST_F(SceneEffectsTest, ASpriteLoopResumesAtItsSecondSprite) {
    // The address that cannot be found takes no place in the loop. The two others are told apart
    // by width, 128 for the pill and 64 for the square. At 100 sprites a second a sprite lasts
    // 0.01 seconds, so a longer frame can step over one and the widths need not alternate.
    Show("<Canvas/><Image/><SpriteAnimation frameRate='100' sprites='missing, test_pill, test_square'/>");
    std::vector<float> widths;
    for (int i = 0; i < 5; ++i, RunFrames())
        widths.push_back(Get<Image>("root").GetSprite()->Size().x);
    EXPECT_THAT(widths, ElementsAre(128, 64, 64, 128, 64));
}

TEST_F(SceneEffectsTest, AnImageShowsOnlyTheAddressAskedForLast) {
    Show("<Canvas/><Image/>");
    Image& image = Get<Image>("root");
    const Ref<AddressableImageWrapper> wrapper = New<AddressableImageWrapper>(&image);
    // No frame runs between these requests, so the loads of the earlier addresses are still open
    // when the last one is made. The image stays disabled until the sprite asked for last is
    // there.
    for (const char* address : {"test_square", "test_pill", "test_square"})
        wrapper->UpdateImage(address);
    EXPECT_FALSE(image.IsEnabled());
    RunFrames(3);
    EXPECT_TRUE(image.IsEnabled());
    EXPECT_EQ(image.GetSprite()->Size().x, 64);
    wrapper->UpdateImage("test_pill");
    // Asking for nothing also cancels the pending pill: it must not turn up three frames later.
    wrapper->UpdateImage(std::nullopt);
    RunFrames(3);
    EXPECT_FALSE(image.IsEnabled() || image.GetSprite());
}

// Play reaches the child as well, and the wrapper's own observers hear of it first. Emit stays
// with the root, so no emission is heard from the child.
TEST_F(SceneEffectsTest, AWrapperTellsItsOwnObserversAndThenThoseBeneathIt) {
    Show(
        R"(<ParticleSystem playOnEnable="false" emits="false" lifetime="9"/><ParticleSystemWrapper detection="particle_count"/>
        <Node name="child"><ParticleSystem playOnEnable="false"/><ParticleSystemWrapper detection="simulate_rate"/></Node>)");
    std::vector<std::string> heard;
    for (const std::string name : {"root", "child"}) {
        ParticleSystemWrapper& wrapper = Get<ParticleSystemWrapper>(name);
        wrapper.played.Add([&](ParticleSystem& sender, bool) { heard.push_back("played " + sender.Name()); });
        wrapper.emitted.Add([&](ParticleSystem& sender, int) { heard.push_back("emitted " + sender.Name()); });
    }
    std::vector<int> counted;
    int timed = 0;
    ParticleSystemWrapper& wrapper = Get<ParticleSystemWrapper>("root");
    wrapper.particleBirth.Add([&](ParticleSystem&, int count) { counted.push_back(count); });
    wrapper.particleDeath.Add([&](ParticleSystem&, int count) { counted.push_back(-count); });
    Get<ParticleSystemWrapper>("child").particleBirth.Add([&](ParticleSystem&, int count) { timed += count; });

    wrapper.Play();
    wrapper.Emit(5);
    RunFrames(32);
    // The root's particles live for 9 seconds, so in 32 frames none dies by itself. Clearing them
    // makes the count fall from 5 to 0, and the next frame reports that as five deaths.
    wrapper.Clear(/*withChildren=*/false);
    RunFrames();
    EXPECT_THAT(heard, ElementsAre("played root", "played child", "emitted root"));
    EXPECT_THAT(counted, ElementsAre(5, -5));
    // The child's births arrive bit by bit over the frames, so they are summed instead of compared
    // one by one.
    EXPECT_EQ(timed, 6);
}

TEST_F(SceneEffectsTest, ASpawnedEffectGoesAfterItsDurationAndDelay) {
    WriteData("views/puff.xml", "<Node position='5 5 5'><ParticleSystem playOnEnable='false' duration='1'/></Node>");
    Show("");
    // The effect lives for its duration of 1 second plus the delay of 0.5. It is still there after
    // 1.2 seconds and gone after 1.7. It also lands at the parent's origin, whatever position its
    // file gives, and is played although it does not play by itself.
    ParticleSystemWrapper::SpawnAndPlay(*Assets::Get<SceneNode>("puff"), root, /*target=*/nullptr, /*killDelay=*/0.5f);
    RunSeconds(1.2);
    EXPECT_EQ(root->Child(0).LocalPosition(), Vector3());
    EXPECT_GT(root->GetComponentInChildren<ParticleSystem>()->ParticleCount(), 0);
    RunSeconds(0.5);
    EXPECT_EQ(root->ChildCount(), 0);
}

TEST_F(SceneEffectsTest, AnimatorStatesDriveParticlesAndParameters) {
    // Fixes the random draw at 0.5, halfway along a curve from 2 to 5, so Drawn becomes 3.5.
    const ScopedRandom random([] { return 0.5; });
    Show(R"(<Animator>
          <parameters><Parameter name="Kept" type="float"/><Parameter name="Reset" type="float" default="3"/><Parameter name="Drawn" type="float"/></parameters>
          <states><State name="Idle"/><State name="Land"><events><Event time="0.1" method="EmitParticles" text="Dust" number="8"/></events></State></states>
        </Animator>
        <StateMachineParameterReset state="Land" parameters="Reset"/>
        <StateMachineRandomBehaviour state="Land"><parameters><Range name="Drawn" curve="0 2, 1 5"/></parameters></StateMachineRandomBehaviour>
        <ParticleAnimationHooks systems="@dust" destroyOnStop="true"/>
        <Node id="dust" name="Dust"><ParticleSystem playOnEnable="false"/></Node>)");
    Animator& animator = Get<Animator>("root");
    animator.SetFloat("Kept", 1);
    animator.SetFloat("Reset", 1);
    // Entering Land puts Reset back to its default of 3 and draws a value for Drawn. Kept is named
    // by neither behaviour and stays at 1. The event at 0.1 seconds then emits 8 particles from
    // the system called Dust.
    animator.Play("Land");
    RunSeconds(0.2);
    EXPECT_THAT((std::array{animator.GetFloat("Kept"), animator.GetFloat("Reset"), animator.GetFloat("Drawn")}),
                ElementsAre(1, 3, 3.5f));
    EXPECT_EQ(Get<ParticleSystem>("Dust").ParticleCount(), 8);

    LogCapture log;
    // Stopping destroys the system because of destroyOnStop, so playing it afterwards has to end
    // in a logged error and not in a use of the dead system.
    Get<ParticleAnimationHooks>("root").StopParticles("Dust");
    Get<ParticleAnimationHooks>("root").PlayParticles("Dust");
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Unknown Particle System: Dust for animation on root")));
}

} // namespace

} // namespace Nuvo
