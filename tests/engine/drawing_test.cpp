/*
 * Checks what ends up on the screen. A test builds a small scene from markup, changes it through
 * its components if needed, and then compares single pixels of a screenshot with expected colours.
 * Where pixels say too little, a test looks at the composed batches and vertices or at a
 * rasterised picture instead, and the last tests cover reading, writing and replacing picture
 * files. Two drawings written by the fixture serve many of the tests: a red rounded square with
 * borders, and a flag that is red above and blue below.
 */
#include "engine/assets/assets.h"
#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_scaler.h"
#include "engine/canvas/image.h"
#include "engine/canvas/raw_image.h"
#include "engine/render/composer.h"
#include "engine/render/material.h"
#include "engine/render/picture_file.h"
#include "engine/render/render_texture.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/window/screenshot.h"
#include "runtime/files.h"
#include "tests/engine/canvas_fixture.h"
#include "tests/support/log_capture.h"

namespace Engine {
namespace {

/// Draws on a screen of 100 by 100 pixels. The tests count pixels from the top left.
class DrawingTest : public CanvasTest {
protected:
    struct Sample {
        int x;
        int y;
        const char* color;
    };

    DrawingTest() {
        Screen::SetSize({100, 100});
        WriteData(
            "art/disc.svg",
            R"(<svg width="10" height="10" data-border="4"><rect width="10" height="10" rx="4" fill="#f00"/></svg>)");
        WriteData(
            "art/flag.svg",
            R"(<svg width="8" height="8"><rect width="8" height="8" fill="#00f"/><rect width="8" height="4" fill="#f00"/></svg>)");
    }

    // All samples are read from one screenshot. The three colour differences are measured as one
    // distance, without alpha, and 0.05 allows a single channel to be off by about 12 of 255
    // levels.
    static void ExpectPixels(std::initializer_list<Sample> samples) {
        const Bitmap picture = Screenshot::Capture();
        for (const auto& [x, y, color] : samples) {
            const Color miss = picture.At(x, y).ToColor() - Color::TryParse(color).value();
            EXPECT_LT((Vector3{miss.r, miss.g, miss.b}.Magnitude()), 0.05f)
                << x << ", " << y << " is " << picture.At(x, y).ToColor().ToString() << ", not " << color;
        }
    }
};

TEST_F(DrawingTest, MasksClipAndGroupsFadeInFewBatches) {
    Show(R"(<Canvas/><Image color="#00f"/>
        <Node><RectMask/><RectTransform anchor="top_left" size="50"/>
          <Node><Image color="#f00"/><RectTransform size="500"/></Node>
          <Node><CanvasGroup alpha="0.5"/><Image color="#0f0"/><RectTransform size="10"/></Node>
        </Node>)");
    // The green image covers the pixels from 20 to 30 inside the mask. At half alpha over red it
    // gives #808000, while the pairs around 49 and 50 show that the mask cuts exactly at its edge.
    ExpectPixels({{49, 49, "#f00"}, {50, 49, "#00f"}, {49, 50, "#00f"}, {25, 25, "#808000"}});
    // Three images in two batches: at least two of them have to share one, in spite of the mask
    // and the fading.
    EXPECT_EQ(Composer::Compose().back().Batches().size(), 2u);
}

TEST_F(DrawingTest, WhatACanvasKeepsLooksAsIfItWereDrawnAnew) {
    Show(R"(<Canvas/><Node name="group"><CanvasGroup/><RectMask/><RectTransform size="40"/>
              <Node><RectTransform size="30"/><Node name="image"><Image/></Node></Node></Node>
            <Node name="world"/>)");
    const auto drawnVertices = [] {
        std::vector<std::pair<Vector2, Color32>> corners;
        for (const DrawVertex& vertex : Composer::Compose().back().Vertices())
            corners.emplace_back(vertex.position, vertex.color);
        return corners;
    };
    const std::vector<std::function<void()>> changes{
        [&] { Get<Image>("image").SetTint(Color::Red()); },
        [&] { Get<Image>("image").SetColor(Color::Green()); },
        [&] { Get<RectTransform>("image").SetSizeDelta({20, 20}); },
        [&] { NodeNamed("image").Parent()->SetLocalPosition({10, 5, 0}); },
        [&] { Get<CanvasGroup>("group").SetAlpha(0.5f); },
        [&] { Get<RectTransform>("group").SetAnchoredPosition({3, 0}); },
        [&] { Get<Canvas>("root").SetScaleFactor(2); },
        [&] { Screen::SetSize({90, 90}); },
        [&] { NodeNamed("image").SetActive(false); },
    };
    // The changes add up, each starting from the state the last one left. Hiding the image
    // therefore has to stay at the end, since nothing after it could be seen to change.
    for (size_t i = 0; i < changes.size(); ++i) {
        const auto before = drawnVertices();
        changes[i]();
        RunFrames();
        const auto after = drawnVertices();
        EXPECT_NE(after, before) << i;
        // Makes the next composition start afresh. Its vertices have to equal those just built
        // with the help of what the canvas had kept, or a change failed to refresh some part of
        // it.
        Screen::Invalidate();
        EXPECT_EQ(drawnVertices(), after) << i;
    }
}

// At a scale of 8, the border of 4 becomes 32 pixels. If the drawing were merely stretched from 10
// units to 100 pixels, its corners would have a radius of 40, with the edge passing through about
// (11.7, 11.7), and the pixel at (11, 11) would not be plain red.
TEST_F(DrawingTest, ASlicedDrawingKeepsItsCornersAndStaysSharpWhenEnlarged) {
    Show(R"(<Canvas scaleFactor="8"/><Image sprite="disc"/>)");
    // The image has round corners with a radius of 32 pixels. So in the top left corner, its edge passes through (9.4,
    // 9.4), between the first two of these pixels.
    ExpectPixels({{7, 7, "#000"}, {11, 11, "#f00"}, {34, 0, "#f00"}, {92, 92, "#000"}, {99, 50, "#f00"}});
}

TEST_F(DrawingTest, APictureAtItsOwnSizeIsDrawnPixelForPixel) {
    // The offset of 10.4 has to be rounded to a whole pixel. Otherwise each screen pixel would mix
    // two neighbours of the picture, and none of the three colours would come out pure.
    Show(
        R"(<Canvas/><Node name="image"><RawImage/><RectTransform anchor="top_left" size="3 1" offset="10.4 0"/></Node>)");
    Get<RawImage>("image").SetTexture(New<Texture>(Bitmap{{3, 1}, {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}}}));
    ExpectPixels({{9, 0, "#000"}, {10, 0, "#f00"}, {11, 0, "#0f0"}, {12, 0, "#00f"}, {13, 0, "#000"}});
}

TEST_F(DrawingTest, APictureHasNoStrayLinesInAWindowOfAnySize) {
    // The shadow is black with an opacity of 0.1 and reaches 5 units beyond the white part on both
    // sides. The border of 8 makes the card a sliced picture, whose pieces have to meet without a
    // gap or an overlap.
    WriteData("art/card.svg",
              R"(<svg width="50" height="20" data-border="8"><rect width="50" height="20" opacity="0.1"/>
                                   <rect x="5" width="40" height="20" fill="#fff"/></svg>)");
    const Ref<Texture> card = Assets::Get<Sprite>("card")->GetTexture();
    Show(R"(<Canvas/><CanvasScaler/><Image/>
            <Node><Image sprite="card"/><RectTransform anchor="top_left" size="90 20" offset="10 -10"/></Node>)");
    for (const Vector2Int size : {Vector2Int{750, 1334}, {728, 1296}, {546, 972}, {389, 691}}) {
        SCOPED_TRACE(size.ToString());
        Screen::SetSize(size);
        RunFrames();
        // One layer of shadow on white gives about 229, just above the limit. Where two pieces
        // overlapped, the shadow would count twice and give about 206.
        const auto isDark = [](Color32 pixel) { return pixel.r < 225; };
        EXPECT_EQ(std::ranges::count_if(Screenshot::Capture().pixels, isDark), 0) << "darker than the card's shadow";
        // At such a scale, the height of 20 needn't come to whole pixels. The last row must be
        // opaque all the same, not partly covered.
        const Bitmap drawn = card->Rasterise(CanvasScaler::ScaleFor(size.ToFloat()));
        EXPECT_GT(drawn.At(drawn.size.x / 2, drawn.size.y - 1).a, 240) << "the last row is covered";
    }
}

TEST_F(DrawingTest, FilledImagesShowAPartOfTheirPicture) {
    Show(R"(<Canvas/>
        <Node><Image sprite="flag" type="filled" fillMethod="clockwise" fillAmount="0.375"/></Node>
        <Node><Image sprite="flag" type="filled" fillMethod="from_bottom" fillAmount="0.25"/>
          <RectTransform anchor="left" size="20 100"/></Node>)");
    // 0.375 of a turn is 135 degrees, clockwise from the top. (75, 25) lies at 45 degrees and (90,
    // 60) at about 104, so both are drawn; (60, 90) lies at about 166 and is not. The bar on the
    // left is filled from the bottom up to a quarter, which is row 75.
    ExpectPixels(
        {{75, 25, "#f00"}, {90, 60, "#00f"}, {60, 90, "#000"}, {30, 25, "#000"}, {5, 77, "#00f"}, {5, 73, "#000"}});
}

TEST_F(DrawingTest, MaterialsScrollGreyAndFadeATexture) {
    Show(R"(<Canvas/><RawImage texture="flag"/>)");
    const Ref<Material> material = New<Material>();
    Get<RawImage>("root").SetMaterial(material);
    material->SetTextureOffset(Material::mainTextureProperty, {0, 0.25f});
    // The offset moves the place that is read up by a quarter. The middle of the screen then shows
    // the red upper half, and row 10 reads past the top edge and starts again at the blue bottom.
    ExpectPixels({{50, 10, "#00f"}, {50, 50, "#f00"}, {50, 90, "#00f"}});

    material->SetFloat(Material::grayscaleProperty, 1);
    material->SetFloat(Material::alphaProperty, 0.5f);
    // Red counts for about 0.3 in the grey value, which gives 76. Half of that over black is 38,
    // or 0x26.
    ExpectPixels({{50, 50, "#262626"}});
}

TEST_F(DrawingTest, TheWorldIsSortedCulledAndCutAtTheCamera) {
    Show(R"(<Node position="0 1 0"><Camera fieldOfView="90" background="#00f" layers="Default" stack="@over"/></Node>
        <Node id="over"><Camera renderType="overlay" orthographic="true" layers="UI"/></Node>
        <Node position="0 1 2" name="near"><QuadRenderer color="#f00"/></Node>
        <Node position="0 1 4"><QuadRenderer color="#ff0" size="4"/></Node>
        <Node position="0 1 -2"><QuadRenderer color="#fff" size="50" sortingOrder="5"/></Node>
        <Node><QuadRenderer color="#0f0" size="900" flat="true" sortingOrder="-1"/></Node>
        <Node layer="UI"><LineRenderer positions="-5 4 1, 5 4 1" width="1" color="#f0f" sortingOrder="-9"/></Node>)");
    // With a view of 90 degrees, the red quad reaches 12.5 pixels from the middle and the yellow
    // one 25. The white quad is behind the camera and must not appear, despite its higher order.
    // The line belongs to the stacked camera, so it comes on top of the first camera's picture,
    // although its order of -9 is the lowest.
    ExpectPixels(
        {{50, 50, "#f00"}, {30, 50, "#ff0"}, {5, 45, "#00f"}, {5, 55, "#0f0"}, {50, 99, "#0f0"}, {50, 10, "#f0f"}});

    Material::SetSceneTint(Color::Black());
    // The renderer's own value takes precedence over the shared tint, so only this quad stays
    // visible.
    Get<Renderer>("near").OwnMaterial()->SetColor(Material::sceneTintProperty, Color::White());
    ExpectPixels({{50, 50, "#f00"}, {30, 50, "#000"}});
    // The tint is shared by the whole scene and has to be reset, or the yellow quad would stay
    // black in the last check.
    Material::SetSceneTint(Color::White());

    const Ref<Material> block = New<Material>();
    // A clear colour in the block makes the near quad vanish and uncovers the yellow one behind
    // it.
    block->SetColor(Material::colorProperty, Color::Clear());
    Get<Renderer>("near").SetPropertyBlock(block);
    ExpectPixels({{50, 50, "#ff0"}});
}

TEST_F(DrawingTest, ACanvasInTheWorldIsDrawnWhileAnyOfItIsInView) {
    Show(R"(<Node name="eye"><Camera orthographic="true" orthographicSize="1" background="#00f"/></Node>
            <Node name="sign" position="0 0 2"><Canvas renderMode="world"/><RectTransform size="0"/>
              <Node><Image color="#f00"/><RectTransform size="1" offset="3 0"/></Node></Node>)");
    ExpectPixels({{99, 50, "#00f"}});
    // The camera now sees x from 0.6 to 2.6. The canvas itself has no size and lies at 0, out of
    // view, but its image starts at 2.5, which is column 95. So the canvas may only be skipped if
    // its children are out of view too.
    NodeNamed("eye").SetPosition({1.6f, 0, 0});
    ExpectPixels({{99, 50, "#f00"}, {90, 50, "#00f"}});
}

// The flag reaches from 1 to 9 units away, so its edges lie 50 and about 5.6 pixels below the
// horizon. If the texture were spread evenly between them, the colours would meet near row 78, and
// row 62 would still be red.
TEST_F(DrawingTest, ATextureOnTheGroundKeepsItsPerspective) {
    Show(R"(<Node position="0 1 0"><Camera fieldOfView="90"/></Node>
            <Node position="0 0 5" rotation="90 0 0"><SpriteRenderer sprite="flag" size="8"/></Node>)");
    // The flag's two colours meet in its middle, which is 5 units away from the camera and 1 unit below it. On the
    // screen, this is 10 pixels below the horizon.
    ExpectPixels({{50, 58, "#f00"}, {50, 62, "#00f"}});
}

TEST_F(DrawingTest, ACameraDrawsIntoATextureThatAnImageShows) {
    Show(R"(<Canvas/><Node name="portal"><RawImage/><RectTransform anchor="stretch_left" width="50"/></Node>
            <Node name="eye"><Camera orthographic="true" orthographicSize="1"/>
              <Node position="0 0 1"><SpriteRenderer sprite="flag" size="2"/></Node></Node>)");
    const Ref<RenderTexture> texture = New<RenderTexture>(Vector2Int{32, 32});
    Get<Camera>("eye").SetTargetTexture(texture);
    Get<RawImage>("portal").SetTexture(texture);
    // The camera's picture appears only within the image on the left half. The black pixel on the
    // right shows that the camera doesn't draw on the screen as well.
    ExpectPixels({{25, 25, "#f00"}, {25, 75, "#00f"}, {75, 25, "#000"}});
}

TEST_F(DrawingTest, ARendererIsCutToItsMaterialsRectangle) {
    Show(R"(<Node><Camera orthographic="true" orthographicSize="1" background="#00f"/></Node>
            <Node name="quad" position="0 0 2"><QuadRenderer color="#f00" size="2"/></Node>)");
    const Ref<Material> material = Get<Renderer>("quad").OwnMaterial();
    // The quad fills the view from -1 to 1 in both directions. The rectangle from 0 to 1 leaves
    // its upper right quarter, and the background shows in the rest.
    material->SetVector(Material::clipRectProperty, {0, 0, 1, 1});
    material->SetKeyword(Material::clipKeyword, true);
    ExpectPixels({{75, 25, "#f00"}, {25, 25, "#00f"}, {75, 75, "#00f"}});
}

TEST_F(DrawingTest, APngKeepsItsPixelsAndATornOneIsRefused) {
    // The last pixel has an alpha of only 4. If colours were multiplied by alpha on the way, its
    // 1, 2 and 3 would be rounded to 0 and lost.
    const Bitmap bitmap{{2, 2}, {{255, 0, 0}, {0, 255, 0, 128}, {0, 0, 255}, {1, 2, 3, 4}}};
    const TempFolder scratch;
    PictureFile::SavePng(bitmap, scratch.Path() / "four.png");
    EXPECT_EQ(PictureFile::LoadTexture(scratch.Path() / "four.png")->Pixels().pixels, bitmap.pixels);

    const std::string bytes = ReadFile(scratch.Path() / "four.png");
    EXPECT_THROW(PictureFile::Decode(bytes.substr(0, bytes.size() / 2)), IoError);
    EXPECT_THROW(PictureFile::Decode(""), IoError);
}

TEST_F(DrawingTest, AMissingOrBrokenPictureGivesAFallbackAndOneLine) {
    WriteData("art/torn.png", "not a picture");
    WriteData("art/empty.svg", "<svg/>");
    LogCapture log;
    // Two addresses are asked for twice, but each problem may be logged only once. A missing
    // picture is a warning and a broken one an error, and in both cases the caller gets a sprite
    // with a real size.
    for (const char* address : {"nowhere", "nowhere", "torn", "torn", "empty"})
        EXPECT_GT(Assets::Get<Sprite>(address)->Size().x, 0);

    EXPECT_THAT(log.TakeWarnings(), testing::ElementsAre(testing::HasSubstr("nowhere")));
    EXPECT_THAT(log.TakeErrors(),
                testing::ElementsAre(testing::HasSubstr("torn.png"), testing::HasSubstr("empty.svg")));
}

} // namespace
} // namespace Engine
