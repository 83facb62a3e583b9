/*
 * Shows small canvases on the test screen and checks where rectangles land, which graphics a point
 * hits and when meshes are rebuilt. Tests change transforms, masks or groups and then run a frame
 * where the result depends on the canvas update. The components defined here record calls or
 * refuse points, which makes the engine's callbacks visible to the checks.
 */
#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic_raycaster.h"
#include "engine/canvas/image.h"
#include "engine/canvas/mesh_effect.h"
#include "engine/canvas/rect_mask.h"
#include "engine/data/instantiate.h"
#include "engine/render/screen.h"
#include "tests/engine/canvas_fixture.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Keeps the raycaster's order, front first, so tests can check sorting as well as the hits.
std::vector<std::string> NamesAt(Vector2 point) {
    std::vector<std::string> names;
    for (const GraphicHit& hit : GraphicRaycaster::HitsAt(point))
        names.push_back(hit.graphic->Name());
    return names;
}

// The centre of the 750 by 1334 screen that the expected rectangles assume.
constexpr Vector2 middle{375, 667};

// Each node is named by its own attributes, which serve for lookup and for the failure message.
// Insets count from the edges that the anchor touches: 16 at the bottom right puts a 200 by 80
// node at 750 - 16 - 200 = 534 and 1334 - 16 - 80 = 1238. Four values mean left, right, top and
// bottom.
TEST_F(CanvasTest, PlacesRectanglesByShorthandInAnyOrderAndCopiesThem) {
    const std::pair<std::string, Rect> cases[] = {
        {"size='200 80'", {275, 627, 200, 80}},
        {"anchor='top_left' size='200 80' offset='10 -20'", {10, 20, 200, 80}},
        {"inset='16' size='200 80' anchor='bottom_right'", {534, 1238, 200, 80}},
        {"anchor='stretch'", {0, 0, 750, 1334}},
        {"pivot='0 1' inset='1 2 3 4' anchor='stretch'", {1, 3, 747, 1327}},
        {"height='90' anchor='stretch_top' inset='20 10'", {20, 10, 710, 90}},
        {"anchorMin='0.5 0' anchorMax='1 0.5' size='0'", {375, 667, 375, 667}},
    };
    std::string content = "<Canvas/>";
    for (const auto& [fields, place] : cases)
        content += "<Node name=\"" + fields + "\"><RectTransform " + fields + "/></Node>";
    Show(content);
    for (const auto& [fields, place] : cases) {
        EXPECT_EQ(PlaceOf(fields), place) << fields;
        Instantiate(NodeNamed(fields), root)->SetName("copy of " + fields);
        EXPECT_EQ(PlaceOf("copy of " + fields), place) << fields;
    }
}

// World position (400, 700) is (25, 33) from the centre of the canvas. Keep::World leaves the dot
// there under its new parent, so the corner of the 10 wide dot is at (395, 695). Keep::Local keeps
// the zero anchored position instead, which means the centre of whichever parent it has.
TEST_F(CanvasTest, ARectangleAndItsNodeFollowEachOther) {
    Show(R"(<Canvas/><Node name="panel"><RectTransform anchor="top_left" size="200 100"/></Node>
            <Node name="dot"><RectTransform size="10"/></Node>)");
    RectTransform& dot = Get<RectTransform>("dot");

    dot.Node().SetPosition({400, 700, 0});
    EXPECT_EQ(dot.AnchoredPosition(), (Vector2{25, 33}));
    dot.Node().SetParent(&NodeNamed("panel"), Keep::World);
    EXPECT_THAT(dot.WorldCorners()[0], IsNear(Vector3{395, 695, 0}));

    dot.SetAnchoredPosition({});
    dot.Node().SetParent(root, Keep::Local);
    EXPECT_THAT(dot.Node().Position().XY(), IsNear(middle));

    dot.SetAnchors({0, 0}, {1, 1});
    // Offsets count from the lower left and upper right corners, so the 40 becomes the distance
    // from the top and the height is 1334 - 20 - 40 = 1274.
    dot.SetOffsets({10, 20}, {-30, -40});
    EXPECT_EQ(PlaceOf("dot"), (Rect{10, 40, 710, 1274}));
    // Axis 0 is the width; it must come out as 50 although the anchors still stretch the dot.
    dot.SetSizeWithCurrentAnchors(0, 50);
    EXPECT_EQ(dot.Width(), 50);
}

// The scale 0.5 follows the height, which is half of 1334, and makes the canvas 500 / 0.5 = 1000
// units wide. The bar's 100 units are then 50 pixels, from 617 up to 667, so the two points lie
// just inside and just outside it.
TEST_F(CanvasTest, ScalesWithTheScreen) {
    Show(
        R"(<Canvas/><CanvasScaler/><Node name="bar"><Image/><RectTransform anchor="stretch_top" height="100"/></Node>)");
    Screen::SetSize({500, 667});
    RunFrames();

    EXPECT_EQ(Get<Canvas>("root").ScaleFactor(), 0.5f);
    EXPECT_EQ(PlaceOf("bar"), (Rect{0, 0, 1000, 100}));
    EXPECT_THAT(NamesAt({499, 618}), ElementsAre("bar"));
    EXPECT_THAT(NamesAt({499, 616}), IsEmpty());
}

// A higher sorting order comes first, then children before their parents, then the overlay
// camera's canvas, then the world by depth. A fully transparent image still takes hits; one
// without raycastTarget or under a disabled canvas does not.
TEST_F(CanvasTest, HitsComeFrontFirstAcrossCanvasesAndCameras) {
    Show(R"(
        <Node name="overlay"><Canvas/>
          <Node name="raised"><Canvas overrideSorting="true" sortingOrder="1"/><Image/></Node>
          <Node name="back"><Image/><Node name="child"><Image color="#0000"/></Node></Node>
          <Node name="ignored"><Image raycastTarget="false"/></Node>
          <Node name="hidden"><Canvas enabled="false"/><Node><Image/></Node></Node>
        </Node>
        <Node id="eye" position="0 10 -10" rotation="45 0 0"><Camera stack="@hud"/></Node>
        <Node id="hud" position="50 0 0"><Camera renderType="overlay" orthographic="true"/></Node>
        <Node><Canvas renderMode="camera" camera="@hud"/><Node name="stacked"><Image/></Node></Node>
        <Node name="near" position="0 1 -1" scale="0.01"><Canvas renderMode="world" camera="@eye"/><Image/></Node>
        <Node name="far" scale="0.01"><Canvas renderMode="world" camera="@eye"/><Image/></Node>)");

    EXPECT_THAT(NamesAt(middle), ElementsAre("raised", "child", "back", "stacked", "near", "far"));
    // The eye looks along the line through (0, 1, -1) and the origin, so both world images lie
    // under the middle, and the farther one is hit at the origin.
    EXPECT_THAT(GraphicRaycaster::HitsAt(middle).back().worldPosition, IsNear(Vector3{}));
    // 48 pixels aside is still within the 100 wide images on the screen, but beyond the world
    // ones, which their scale shrinks to one unit.
    EXPECT_THAT(NamesAt(middle + Vector2{48, 0}), ElementsAre("raised", "child", "back", "stacked"));
}

struct LeftHalfOnly : Component, IRaycastFilter {
    bool IsRaycastLocationValid(Vector2 point, const Handle<Camera>&) const override { return point.x < middle.x; }
};

// The mask reaches 50 from the middle, so 60 aside the content is cut off. The popup escapes the
// mask through its own sorting canvas, and the group through ignoreParentGroups.
TEST_F(CanvasTest, MasksGroupsAndFiltersRefuseHits) {
    Show(R"(<Canvas/>
        <Node name="window"><RectMask/><CanvasGroup/>
          <Node name="content"><Image/><RectTransform size="400"/></Node>
          <Node name="popup"><Canvas overrideSorting="true"/><CanvasGroup ignoreParentGroups="true"/>
            <Image/><RectTransform size="400"/></Node>
        </Node>)");
    EXPECT_THAT(NamesAt(middle), ElementsAre("popup", "content"));
    EXPECT_THAT(NamesAt(middle + Vector2{60, 0}), ElementsAre("popup"));

    Get<CanvasGroup>("window").SetBlocksRaycasts(false);
    Get<CanvasGroup>("window").SetInteractable(false);
    EXPECT_THAT(NamesAt(middle), ElementsAre("popup"));
    EXPECT_FALSE(CanvasGroup::AllowsInteraction(NodeNamed("content")));
    EXPECT_TRUE(CanvasGroup::AllowsInteraction(NodeNamed("popup")));

    // A filter on the window has no such exception: right of the middle it refuses the popup too.
    NodeNamed("window").AddComponent<LeftHalfOnly>();
    EXPECT_THAT(NamesAt(middle + Vector2{1, 0}), IsEmpty());
    EXPECT_THAT(NamesAt(middle - Vector2{1, 0}), ElementsAre("popup"));
}

// Counts mesh builds, as the effect is called once for each, and leaves the mesh as it is.
struct BuildCounter : MeshEffect {
    void ModifyMesh(MeshBuilder&) override { ++builds; }

    int builds = 0;
};

// The row starts 500 above a mask 100 high, so no mesh is built until it moves into view. Moving
// and tinting it afterwards must reuse that mesh.
TEST_F(CanvasTest, BuildsAMeshOnlyWhenItChangedAndCanBeSeen) {
    Show(R"(<Canvas/><Node><RectMask/><Node name="row"><Image/><RectTransform offset="0 500"/></Node></Node>)");
    Image& image = Get<Image>("row");
    const Handle<BuildCounter> counter = image.Node().AddComponent<BuildCounter>();
    RunFrames();
    EXPECT_EQ(counter->builds, 0);

    image.GetRectTransform().SetAnchoredPosition({});
    RunFrames();
    EXPECT_EQ(counter->builds, 1);

    image.GetRectTransform().SetAnchoredPosition({5, 5});
    image.CrossFadeColor(Color::Black(), 1);
    RunSeconds(0.25);
    EXPECT_NEAR(image.Tint().r, 0.75f, 0.001f);
    RunSeconds(1);
    EXPECT_EQ(image.Tint(), Color::Black());
    EXPECT_EQ(counter->builds, 1);

    // With the fade over nothing changes, so idle frames must not count as a new picture.
    const uint64_t settled = Screen::PictureVersion();
    RunFrames(3);
    EXPECT_EQ(Screen::PictureVersion(), settled);

    // Colour and size both require a new mesh, but two changes before one frame must share a
    // single build.
    image.SetColor(Color::Red());
    image.GetRectTransform().SetSizeDelta({20, 20});
    RunFrames();
    EXPECT_EQ(counter->builds, 2);
}

struct Clipped : Component, IClippable {
    void SetClipRect(const Rect& clipRect, bool isValid) override {
        // An invalid clip is stored as an empty rectangle, so one list can show both kinds of
        // call.
        receivedRects.push_back(isValid ? clipRect : Rect());
    }

    std::vector<Rect> receivedRects;
};

// The outer mask spans -50 to 50 and the inner one -20 to 80, which leaves x from -20, 70 wide.
// Moved to 300, the masks no longer overlap and the clip turns invalid. Two frames ran before the
// move, yet one rectangle arrived: the clippable is told of changes, not of every frame.
TEST_F(CanvasTest, TellsAClippableWhatNestedMasksLeave) {
    Show(R"(<Canvas/><Node><RectMask/><Node name="inner"><RectMask/><RectTransform offset="30 0"/>
              <Node name="model"/></Node></Node>)");
    const Handle<Clipped> clipped = NodeNamed("model").AddComponent<Clipped>();
    RectMask::Above(clipped->Node())->AddClippable(clipped);
    RunFrames(2);
    Get<RectTransform>("inner").SetAnchoredPosition({300, 0});
    RunFrames();

    EXPECT_THAT(clipped->receivedRects, ElementsAre(Rect{-20, -50, 70, 100}, Rect()));
}

} // namespace
} // namespace Engine
