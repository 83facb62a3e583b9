/*
 * Checks three helpers that have little to do with each other: a loader that answers requests for
 * sprite atlases, a fader that swaps a renderer's material, and a path mover that turns about one
 * axis. The fixture registers the UI types first, because the scenes name them in markup.
 */
#include "engine/data/type_registry.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "tests/engine/canvas_fixture.h"
#include "ui/ui_registration.h"
#include "ui/utility/alpha_material_controller.h"
#include "ui/utility/fixed_axis_path_mover.h"
#include "ui/utility/sprite_atlas_loader.h"

namespace Nuvo {
namespace {

class SceneUtilityTest : public CanvasTest {
protected:
    SceneUtilityTest() { RegisterUiTypes(TypeRegistry::Instance()); }
};

TEST_F(SceneUtilityTest, CoreAtlasesWaitForTheAssetSystemAndOthersAreNeverServed) {
    for (const std::string name : {"core_icons", "core_hud", "event_icons"})
        WriteData("core_sprite_atlas/" + name + ".xml", "<SpriteAtlas/>");
    Show("<SpriteAtlasLoader/>");
    std::vector<std::string> served;
    // Tags differ in case from the file names and still find them. Event_Icons has a file too, but
    // lacks the core prefix and gets no answer. The two core requests are held until the asset
    // system is ready, then served in the order they were made.
    for (const std::string tag : {"Core_Icons", "Event_Icons", "Core_Hud"})
        SpriteAtlas::OnRequested().Invoke(tag, [&](Ref<SpriteAtlas> atlas) { served.push_back(atlas->Name()); });
    RunFrames(3);
    EXPECT_TRUE(served.empty());
    SpriteAtlasLoader::Instance().OnAssetSystemInitialized();
    RunFrames(3);
    EXPECT_THAT(served, testing::ElementsAre("core_icons", "core_hud"));
}

TEST_F(SceneUtilityTest, AFadedRendererGetsItsOwnMaterialBackWhenItIsOpaque) {
    Show(R"(<Node name="Box" active="false"><QuadRenderer/><AlphaMaterialController/></Node>)");
    Renderer& renderer = Get<Renderer>("Box");
    AlphaMaterialController& fader = Get<AlphaMaterialController>("Box");
    const auto solid = New<Material>();
    renderer.SetSharedMaterial(solid);
    fader.alphaMaterial = New<Material>();

    // The alpha is set while the node is inactive and has to show once it becomes active.
    fader.SetAlpha(0.25f);
    NodeNamed("Box").SetActive(true);
    EXPECT_EQ(renderer.SharedMaterial(), fader.alphaMaterial);
    EXPECT_EQ(renderer.PropertyBlock()->GetColor().a, 0.25f);
    // Anything from 1 up counts as opaque: the original material returns and the property block
    // with the alpha is removed.
    fader.SetAlpha(1.5f);
    EXPECT_EQ(renderer.SharedMaterial(), solid);
    EXPECT_FALSE(renderer.PropertyBlock());
}

// By default the mover keeps the turn about y, here 30, and drops the rest. With YAxisForward it
// keeps the turn about z instead, here 40.
TEST_F(SceneUtilityTest, ACharacterTurnsButNeverTilts) {
    const Handle<PathMover> mover = SceneNode::Create("Hero")->AddComponent<FixedAxisPathMover>();
    mover->MoveNodeTo({}, Quaternion::Euler({20, 30, 40}));
    EXPECT_THAT(mover->Node().EulerAngles(), IsNear(Vector3{0, 30, 0}));
    mover->orientation = MoverOrientation::YAxisForward;
    mover->MoveNodeTo({}, Quaternion::Euler({20, 30, 40}));
    EXPECT_THAT(mover->Node().EulerAngles(), IsNear(Vector3{0, 0, 40}));
}

} // namespace
} // namespace Nuvo
