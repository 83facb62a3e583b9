/*
 * Checks the meshes that the graphics and mesh effects build, by counting vertices and triangles,
 * measuring areas and reading positions, colours and texture coordinates. Where the mesh alone
 * does not tell enough, a test draws it on a small screen and examines the pixels. MeshOf shows
 * one node called "it", 200 by 100 unless told otherwise, and the setters called later change the
 * mesh that the same graphic returns.
 */
#include "engine/data/instantiate.h"
#include "engine/render/screen.h"
#include "engine/window/screenshot.h"
#include "tests/ui/effects_fixture.h"
#include "ui/effects/button_mesh_effect.h"
#include "ui/effects/gradient_mesh_effect.h"
#include "ui/effects/sprite_overlay_mesh_effect.h"
#include "ui/graphics/progress_bar_image.h"
#include "ui/graphics/rounded_rect_graphic.h"

#include <set>

namespace Nuvo {
namespace {

using testing::ElementsAre;

// Adds up the triangles, each being half the length of the cross product of two sides. The length
// has no sign, so triangles that overlap count twice and make the area too large, whichever way
// they turn.
float AreaOf(const MeshBuilder& mesh) {
    const std::vector<Vertex> list = mesh.TriangleList();
    float area = 0;
    for (size_t i = 0; i < list.size(); i += 3)
        area +=
            (list[i + 1].position - list[i].position).Cross(list[i + 2].position - list[i].position).Magnitude() / 2;
    return area;
}

// Gives the distinct x positions in ascending order, which shows where a mesh has been cut.
std::set<float> ColumnsOf(const MeshBuilder& mesh) {
    std::set<float> columns;
    for (const Vertex& vertex : mesh.Vertices())
        columns.insert(vertex.position.x);
    return columns;
}

// The area that one rounded corner takes away: a square of the radius less a quarter of a circle.
// For a radius of 30 that is 900 - 706.9 = 193.1.
constexpr float CornerCut(float radius) {
    return radius * radius * (1 - std::numbers::pi_v<float> / 4);
}

using MeshTest = EffectsTest;

TEST_F(MeshTest, ARoundedRectangleFansOutOnlyItsChosenCorners) {
    const MeshBuilder& mesh = MeshOf("<RoundedRectGraphic radius='30' smooth='false'/>");
    // The plain shape has 16 vertices and 18 triangles, as checked below. Each rounded corner adds
    // 19 of both, so four give 92 and 94.
    EXPECT_EQ(std::pair(mesh.VertexCount(), mesh.TriangleCount()), std::pair(92, 94));
    EXPECT_NEAR(AreaOf(mesh), 20000 - 4 * CornerCut(30), 5);

    RoundedRectGraphic& graphic = Get<RoundedRectGraphic>("it");
    graphic.SetRadius(30);
    // Setting the radius it already has must not cause the mesh to be built again.
    EXPECT_FALSE(graphic.IsMeshDirty());
    graphic.SetRoundedCorners(RoundedRectGraphic::None);
    EXPECT_EQ(graphic.Mesh().VertexCount(), 16);
    EXPECT_EQ(graphic.Mesh().TriangleCount(), 18);
    EXPECT_FLOAT_EQ(AreaOf(graphic.Mesh()), 20000);
}

TEST_F(MeshTest, SmoothCornersCoverEachPixelByItsShareAndSurviveCopying) {
    Screen::SetSize({200, 100});
    MeshOf("<RoundedRectGraphic radius='40' corners='top, bottom_left'/>");
    const Bitmap picture = Screenshot::Capture();
    const auto isPartial = [](Color32 pixel) { return pixel.r > 20 && pixel.r < 235; };
    // The three round corners, with a radius of 40, must each bring more than 40 pixels on average
    // that are neither black nor white. Hard edges would bring none.
    EXPECT_GT(std::ranges::count_if(picture.pixels, isPartial), 3 * 40);
    // White on black makes the red of a pixel the share of it that is covered, so the sum is the
    // area in pixels.
    float covered = 0;
    for (const Color32 pixel : picture.pixels)
        covered += pixel.ToColor().r;
    EXPECT_NEAR(covered, 20000 - 3 * CornerCut(40), 20);
    EXPECT_EQ(picture.At(199, 99).r, 255);
    // 11 is 8 + 2 + 1, three of four corner bits. The bit that is not set belongs to the bottom
    // right, whose last pixel was fully white above.
    EXPECT_EQ(Instantiate(Get<RoundedRectGraphic>("it"))->RoundedCorners(), 11);
}

TEST_F(MeshTest, AMaskLeavesNoHolesInASmoothRectangle) {
    Screen::SetSize({200, 100});
    // The mask shows the middle 20 columns, away from the corners, so all 2,000 pixels must be
    // pure white; a seam between triangles would spoil some. The transparent image adds no colour,
    // but gives "it" the graphic that MeshOf looks up.
    MeshOf("<RectMask/><Node><RectTransform size='200 100'/><RoundedRectGraphic radius='20'/></Node><Image "
           "color='#0000'/>",
           "size='20 100'");
    const Bitmap picture = Screenshot::Capture();
    EXPECT_EQ(std::ranges::count(picture.pixels, Color32{255, 255, 255}), 20 * 100);
}

TEST_F(MeshTest, CapsScaleWithTheHeightAndAreCutWhenABarIsShort) {
    const MeshBuilder& mesh = MeshOf("<ProgressBarImage sprite='test_pill' fill='7'/>", "size='128 32' pivot='0 0'");
    // The sprite is 64 high with borders of 32. Drawn 32 high, its caps are 16 wide. The fill of 7
    // is held at 1, so the bar takes the full 128.
    EXPECT_THAT(ColumnsOf(mesh), ElementsAre(0, 16, 112, 128));
    EXPECT_EQ(mesh.Vertices()[34].uv1, (Vector4{4, 1}));

    ProgressBarImage& bar = Get<ProgressBarImage>("it");
    bar.SetFillRatio(0.125f);
    // An eighth of 128 is 16, too short for two caps of 16, so each gets 8. The cap is cut and not
    // squeezed: its inner edge shows 0.125 of the sprite, half of the 0.25 that a whole cap takes
    // up.
    EXPECT_THAT(ColumnsOf(bar.Mesh()), ElementsAre(0, 8, 16));
    EXPECT_FLOAT_EQ(bar.Mesh().Vertices()[2].uv0.x, 0.125f);
    bar.SetFillRatio(0.25f);
    const uint64_t version = Screen::PictureVersion();
    bar.SetFillRatio(0.249f);
    EXPECT_EQ(Screen::PictureVersion(), version)
        << "nobody sees an eighth of a pixel, whether or not it is drawn meanwhile";
    bar.SetFillRatio(0);
    EXPECT_THAT(ColumnsOf(bar.Mesh()), ElementsAre(0));
}

TEST_F(MeshTest, TheGamesCapsuleSqueezesItsCapsWhole) {
    // The same 16 by 32 as the short bar above, but here the inner edge shows 0.25, so the whole
    // cap is pressed into 8 units.
    EXPECT_FLOAT_EQ(MeshOf("<PelloryCapsuleImage sprite='test_pill'/>", "size='16 32'").Vertices()[2].uv0.x, 0.25f);
}

TEST_F(MeshTest, ASpriteIsCutToItsCornersAndShowsTheChosenPart) {
    const MeshBuilder& mesh = MeshOf(R"(<RoundedCornerImage sprite="test_square" smooth="false" useRelativeRadius="true"
        relativeRadius="0.5" arcPoints="24 24 1 24" useOffsetUVs="true" offsetUVs="0.25 0.25 0.75 0.75"/>)");
    // Half of the shorter side gives a radius of 50. The corner with a single arc point stays
    // square, so three corners are cut.
    EXPECT_NEAR(AreaOf(mesh), 20000 - 3 * CornerCut(50), 10);
    for (const Vertex& vertex : mesh.Vertices())
        EXPECT_NEAR(vertex.uv0.x, 0.5f + vertex.position.x / 400, 0.001f);
}

TEST_F(MeshTest, ALinearGradientCutsTheMeshAtItsKeys) {
    const MeshBuilder& mesh =
        MeshOf("<Image/><GradientMeshEffect gradient='0 #000, 0.25 #F00, 0.255 #F00, 0.5 #0F0, 1 #00F'/>");
    // The key at 0.25 lies at -100 + 0.25 * 200 = -50. The one at 0.255 would lie at -49, too
    // close for a column of its own.
    EXPECT_THAT(ColumnsOf(mesh), ElementsAre(-100, -50, 0, 100));
    EXPECT_FLOAT_EQ(AreaOf(mesh), 20000);
    for (const Vertex& vertex : mesh.Vertices())
        EXPECT_EQ(vertex.color.g, vertex.position.x == 0 ? 255 : 0);

    GradientMeshEffect& effect = Get<GradientMeshEffect>("it");
    effect.SetZoom(2);
    // Zooming by 2 doubles the distances from the centre. The two close keys now lie at -100 and
    // -98, far enough apart for both to be cut.
    EXPECT_THAT(ColumnsOf(Get<Graphic>("it").Mesh()), ElementsAre(-100, testing::FloatNear(-98, 0.01f), 0, 100));
    effect.SetOffset(3);
    effect.SetZoom(0);
    EXPECT_EQ(std::pair(effect.Offset(), effect.Zoom()), std::pair(1.0f, 0.1f));
    effect.SetEnabled(false);
    EXPECT_EQ(Get<Graphic>("it").Mesh().VertexCount(), 4);
}

TEST_F(MeshTest, ARadialGradientIsAnEllipseInTheRectangleWhateverThePivot) {
    const MeshBuilder& mesh = MeshOf("<Image/><GradientMeshEffect type='radial'/>", "size='200 100' pivot='0 0'");
    EXPECT_EQ(std::pair(mesh.VertexCount(), mesh.TriangleCount()), std::pair(65, 64));
    EXPECT_THAT(mesh.Vertices()[0].position.XY(), IsNear(Vector2{200, 50}));
    // The first 64 vertices form the rim, starting at the right end, and the last is the centre
    // they all share.
    for (int i = 0; i < 65; ++i)
        EXPECT_EQ(mesh.Vertices()[i].color.r, i < 64 ? 255 : 0);
}

TEST_F(MeshTest, AButtonKeepsItsRampsWhenItIsResized) {
    MeshOf("<Image/><ButtonMeshEffect/>");
    ButtonMeshEffect& effect = Get<ButtonMeshEffect>("it");
    effect.SetFaceColors({{200, 0, 0}, {0, 100, 0}}, 0.5f);
    effect.SetBaseColors({Color::Blue()});
    // An empty list is ignored: the blue set just before is still in the tangent at the end.
    effect.SetBaseColors({});
    effect.SetGrayscale(1.5f);
    RunFrames();
    Get<RectTransform>("it").SetSizeDelta({80, 80});
    const std::span vertices = Get<Graphic>("it").Mesh().Vertices();
    EXPECT_EQ(vertices[0].color, (Color32{0, 50, 0}));
    EXPECT_EQ(vertices[1].color, (Color32{100, 0, 0}));
    // The first three parts are the blue base colour. The fourth is the greyness, given as 1.5 and
    // held at 1.
    EXPECT_EQ(vertices[0].tangent, (Vector4{0, 0, 1, 1}));
}

TEST_F(MeshTest, AButtonIsDrawnGreyForItsOwnEffectAlone) {
    Screen::SetSize({20, 20});
    Show(R"(<Canvas/><Image color="#F00"/><UV2Mapper highlightAlpha="1"/>
        <Node name="it"><RectTransform size="10"/><Image/><ButtonMeshEffect faceTop="#F00" faceBottom="#F00"/></Node>)");
    EXPECT_EQ(Screenshot::Capture().At(10, 10), (Color32{255, 0, 0}));
    Get<ButtonMeshEffect>("it").SetGrayscale(1);
    const Bitmap picture = Screenshot::Capture();
    // The weight of red in brightness is about 0.299, and 0.299 * 255 is 76. The button covers the
    // middle 10 pixels of 20, so the pixel at 1, 1 shows the background.
    EXPECT_EQ(picture.At(10, 10), (Color32{76, 76, 76}));
    EXPECT_EQ(picture.At(1, 1), (Color32{255, 0, 0})) << "its tangent means something else";
}

TEST_F(MeshTest, ASheenSweepsAndSparklesInALoopUntilItIsSwitchedOff) {
    WriteData("views/sparkle.xml",
              "<Node name='sparkle'><InterfaceParticles/><ParticleSystem playOnEnable='false'/></Node>");
    MeshOf("<Image/><SpriteOverlayMeshEffect edgeBuffer='0.5'/><ButtonEffectController sparkle='sparkle'/>");
    const auto leftEdge = [&] { return Get<Graphic>("it").Mesh().Vertices()[0].uv1; };
    RunSeconds(1);
    EXPECT_EQ(leftEdge(), (Vector4{-2, 2}));
    // The particle system does not play by itself, so particles here mean that the controller has
    // loaded and started it.
    EXPECT_GT(Get<Graphic>("sparkle").Mesh().VertexCount(), 0);
    RunSeconds(0.6);
    EXPECT_LT(Get<SpriteOverlayMeshEffect>("it").OverlayOffset(), 0.6f);

    // Activating the node loads another sparkle. But the node is inactive again before this has loaded, so no sparkle
    // may be added.
    for (const bool isActive : {false, true, false})
        NodeNamed("it").SetActive(isActive);
    // Gives the load that was begun in the loop time to arrive and be dropped.
    RunSeconds(1);
    EXPECT_EQ(NodeNamed("it").ChildCount(), 0);
    NodeNamed("it").SetActive(true);
    EXPECT_EQ(leftEdge(), (Vector4{1.5f, 2}));
}

TEST_F(MeshTest, AnArcTurnsTheEndsByHalfItsAngle) {
    const MeshBuilder& mesh = MeshOf("<Image/><UV2Mapper/><ArcMeshEffect wrapAngle='180'/>");
    // The circle has its centre at (0, -100) and a radius of 100 at mid-height. The lower edge
    // runs at 50 and the upper at 150, and the ends turn by 90 degrees each way, so the corners
    // land at x = -50 and x = 150.
    EXPECT_THAT(mesh.Vertices()[0].position.XY(), IsNear(Vector2{-50, -100}));
    EXPECT_THAT(mesh.Vertices()[2].position.XY(), IsNear(Vector2{150, -100}));
    // These coordinates still describe the flat shape: 200 / 100 = 2 across and 1 up.
    EXPECT_EQ(mesh.Vertices()[2].uv1, (Vector4{2, 1}));
}

} // namespace

} // namespace Nuvo
