/*
 * Checks the mesh that a label builds on a canvas: the colours, number, places and sizes of its
 * quads, and the layout behind them. After each change of a setting, the tests read the mesh or
 * layout from the label again. Two further tests look at the glyph atlas by itself and at emoji
 * loaded as sprites.
 */
#include "engine/assets/assets.h"
#include "engine/canvas/canvas.h"
#include "engine/render/sprite.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/text.h"
#include "tests/engine/engine_fixture.h"

namespace Engine {
namespace {

class TextTest : public EngineTest {
protected:
    // Takes the first of the four vertices of each quad. Spaces have no quad, so there can be
    // fewer colours than characters.
    std::vector<Color32> QuadColors() {
        std::vector<Color32> colors;
        for (int i = 0; i < label->Mesh().VertexCount(); i += 4)
            colors.push_back(label->Mesh().Vertices()[i].color);
        return colors;
    }

    // Has to stand before `label`, whose node is created as a child of this one.
    Handle<Canvas> canvas = SceneNode::Create("Canvas")->AddComponent<Canvas>();
    Handle<Text> label = SceneNode::Create("Label", &canvas->Node())->AddComponent<Text>();
};

TEST_F(TextTest, TagsKeepTheLabelsAlphaAndEmojiTheirColours) {
    label->SetColor({0, 0, 1, 0.2f});
    label->SetRichText(true);
    label->SetText("a <color=red>b😀</color>");
    // The label's alpha of 0.2 becomes 51 of 255 and holds for all three quads. The tag changes
    // only the colour of the "b", and the emoji is drawn in white, which leaves its own colours.
    EXPECT_THAT(QuadColors(),
                testing::ElementsAre(Color32{0, 0, 255, 51}, Color32{255, 0, 0, 51}, Color32{255, 255, 255, 51}));
    label->SetRichText(false);
    // Now the tags are text: 11 and 8 characters, with "a", "b" and the emoji makes 22.
    EXPECT_EQ(QuadColors().size(), 22);
}

TEST_F(TextTest, RevealingCharactersMovesNoneOfThem) {
    label->SetAlignment(Alignment::Center);
    label->SetRichText(true);
    label->SetText("<b>a</b> 😀 and more that wraps");
    const Vector3 first = label->Mesh().Vertices()[0].position;
    // Counts UTF-16 units: "a" is 0, the space 1 and the emoji 2 and 3. Three visible units
    // already show the whole emoji, and the sixth is the next letter.
    for (const auto [visible, quads] : {std::array{0, 0}, {2, 1}, {3, 2}, {5, 2}, {6, 3}}) {
        label->SetMaxVisibleCharacters(visible);
        EXPECT_EQ(QuadColors().size(), quads) << visible;
    }
    EXPECT_EQ(label->Mesh().Vertices()[0].position, first);
}

TEST_F(TextTest, FitsItsPreferredSizeAndFollowsItsRectangle) {
    label->SetText("one two");
    label->SetOverflow(TextOverflow::Ellipsis);
    RectTransform& rect = label->GetRectTransform();
    rect.SetSizeDelta({label->PreferredWidth(), 0});
    const float lineHeight = label->PreferredHeight();
    EXPECT_FALSE(label->Layout().IsTruncated());

    // One unit less in width sends "two" to a second line, for which the height has no room.
    rect.SetSizeDelta({rect.Width() - 1, lineHeight});
    EXPECT_NEAR(label->Measure(1).preferred, 2 * lineHeight, 0.01f);
    EXPECT_TRUE(label->Layout().IsTruncated());

    label->SetMinFontSize(10);
    EXPECT_FALSE(label->Layout().IsTruncated());
    // With a minimum size the text shrinks until it fits, here to 27, instead of being cut off.
    EXPECT_EQ(label->Layout().FontSizeAt(0), 27);
}

TEST_F(TextTest, EachPixelOfAGlyphCoversOnePixelOfTheScreen) {
    label->SetText("Wg😀");
    for (const float scale : {0.57f, 2.0f}) {
        canvas->SetScaleFactor(scale);
        const MeshBuilder& mesh = label->Mesh();
        ASSERT_EQ(mesh.VertexCount(), 12);
        for (int quad = 0; quad < 12; quad += 4) {
            const Vertex& min = mesh.Vertices()[quad];
            const Vertex& max = mesh.Vertices()[quad + 2];
            // `std::remainder` gives the distance to the nearest whole number, so an edge just
            // below a pixel border passes as well as one just above.
            EXPECT_NEAR(std::remainder(min.position.x * scale, 1), 0, 0.01);
            EXPECT_NEAR(std::remainder(min.position.y * scale, 1), 0, 0.01);
            // The width of the quad on the screen has to equal its width in pixels of the texture.
            EXPECT_NEAR((max.position.x - min.position.x) * scale,
                        (max.uv0.x - min.uv0.x) * mesh.Sections()[0].texture->Width(), 0.01);
        }
    }
}

TEST(GlyphAtlas, StartingAfreshLeavesOldPagesAsTheyAre) {
    const ShapedText::Glyph letter = ShapedText::Of("W")->Glyphs().at(0);
    GlyphAtlas atlas;
    const auto pageOf = [&](float size) { return atlas.Find(*letter.font, letter.id, size, 0).page; };
    const Ref<Texture> first = pageOf(20);
    float size = GlyphAtlas::largestEmPixels;
    // Each size is a new glyph, so this goes on until the first page is full and a glyph lands on
    // another.
    while (pageOf(size) == first)
        size -= 0.25f;
    const uint32_t version = first->Version();
    // Fills further pages until size 20 no longer comes from the first one, which means that the
    // atlas has started afresh. The bound of 100 ends the loop if that never happens.
    for (; size > 100 && pageOf(20) == first; size -= 0.25f)
        pageOf(size);
    EXPECT_NE(pageOf(20), first);
    // An unchanged version shows that nothing was drawn over the old page, which a mesh may still
    // use.
    EXPECT_EQ(first->Version(), version);
}

TEST_F(TextTest, AnEmojiAddressGivesASquareSpriteInColour) {
    const Ref<Sprite> apple = Assets::Get<Sprite>("emoji:🍎");
    const Bitmap half = apple->GetTexture()->Rasterise(0.5f);
    EXPECT_EQ(apple->Size(), (Vector2{128, 128}));
    EXPECT_EQ(half.size, (Vector2Int{64, 64}));
    // The middle of the apple is clearly more red than blue, and the corner of the picture is
    // transparent.
    EXPECT_GT(half.At(32, 40).r, half.At(32, 40).b + 100);
    EXPECT_EQ(half.At(0, 0).a, 0);
    for (const char* address : {"emoji:", "emoji:7", "emoji:house", "emoji:🍎🍎"})
        EXPECT_FALSE(Assets::Find<Sprite>(address)) << address;
}

} // namespace
} // namespace Engine
