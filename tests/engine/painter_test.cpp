/*
 * Paints canvases with a software renderer into a surface in memory and checks single pixels, the
 * reported quality and the number of draw calls. SVG drawings are prepared by the worker pool, so
 * a test that needs them waits for the pool and paints again. Textures made in code can be painted
 * at once. The last test exercises `PagePacker` alone, with a random sequence of reservations and
 * returns.
 */
#include "engine/canvas/raw_image.h"
#include "engine/frame/worker_pool.h"
#include "engine/render/screen.h"
#include "engine/window/painter.h"
#include "runtime/random.h"
#include "tests/engine/canvas_fixture.h"

namespace Engine {
namespace {

class PainterTest : public CanvasTest {
protected:
    PainterTest() {
        Screen::SetSize({100, 100});
        // The upper half is red and the lower half blue, so a drawing that is upside down or
        // misplaced shows up in the pixels.
        WriteData("art/flag.svg",
                  R"(<svg width="8" height="8"><rect width="8" height="8" fill="#00f"/>
                                               <rect width="8" height="4" fill="#f00"/></svg>)");
    }

    Color32 PixelAt(int x, int y) { return painter.ReadPixels().At(x, y); }

    // Must stay above `painter`: the renderer draws into this surface, and since members are
    // destroyed in reverse order, the surface outlives the painter.
    SdlOwned<SDL_Surface> surface = Own(SDL_CreateRGBSurfaceWithFormat(0, 100, 100, 32, SDL_PIXELFORMAT_RGB888));
    Painter painter{SDL_CreateSoftwareRenderer(surface.get())};
};

constexpr Color32 red{255, 0, 0};
constexpr Color32 blue{0, 0, 255};

TEST_F(PainterTest, ADrawingIsAwaitedOnceAndThenStretchedUntilItIsSharp) {
    Show(R"(<Canvas/><Node name="flag"><RawImage texture="flag"/><RectTransform size="100"/></Node>)");
    EXPECT_EQ(painter.PaintWithAvailableTextures(), PictureQuality::Missing);
    WorkerPool::WaitUntilIdle();
    EXPECT_EQ(painter.PaintWithAvailableTextures(), PictureQuality::Sharp);
    EXPECT_EQ(PixelAt(50, 40), red);
    EXPECT_EQ(PixelAt(50, 60), blue);

    // The flag now covers the pixels from 30 to 70, so y 40 is still in its red half. Until a
    // drawing of the new size is ready, the painter stretches the one it has and reports `Rough`.
    Get<RectTransform>("flag").SetSizeDelta({40, 40});
    PictureQuality quality = painter.PaintWithAvailableTextures();
    EXPECT_EQ(quality, PictureQuality::Rough);
    EXPECT_EQ(PixelAt(50, 40), red);
    // The limit of ten paintings lets the test fail instead of hanging if the picture never gets
    // sharp.
    for (int painting = 0; painting < 10 && quality != PictureQuality::Sharp; ++painting) {
        WorkerPool::WaitUntilIdle();
        quality = painter.PaintWithAvailableTextures();
    }
    EXPECT_EQ(quality, PictureQuality::Sharp);
}

TEST_F(PainterTest, ATextureThatChangesIsDrawnAnewInOneCallWithItsNeighbours) {
    Show(R"(<Canvas/><Image color="#00f"/>
            <Node name="left"><RawImage/><RectTransform anchor="stretch_left" width="50"/></Node>
            <Node name="right"><RawImage/><RectTransform anchor="stretch_right" width="50"/></Node>)");
    const Ref<Texture> texture = New<Texture>(Vector2Int{2, 2}, blue);
    Get<RawImage>("left").SetTexture(texture);
    Get<RawImage>("right").SetTexture(New<Texture>(Vector2Int{1, 1}, red));
    painter.Paint();
    EXPECT_EQ(PixelAt(10, 10), blue);
    EXPECT_EQ(PixelAt(50, 10), red);
    // The background and two different textures must fit into a single draw call.
    EXPECT_EQ(painter.DrawCallCount(), 1);

    // Replaces one of the four texels, which covers 25 by 50 pixels on the screen. The opposite
    // corner of the left half must stay blue.
    texture->SetPixels({0, 0}, {1, 1}, std::array{red});
    painter.Paint();
    EXPECT_EQ(PixelAt(0, 0), red);
    EXPECT_EQ(PixelAt(49, 99), blue);
}

TEST_F(PainterTest, ALargePictureThatIsSlantedShowsNothingButItself) {
    // The parent stretches only x while the child is rotated, so the square becomes a slanted
    // parallelogram. It still covers the whole screen, so both corners on the sampled diagonal
    // must be red too.
    Show(R"(<Canvas/><Node name="slant" scale="2 1 1"><RectTransform size="1000"/>
                       <Node name="picture" rotation="0 0 30"><RawImage/><RectTransform size="1000"/></Node></Node>)");
    Get<RawImage>("picture").SetTexture(New<Texture>(Vector2Int{1000, 1000}, red));
    painter.Paint();
    for (const int place : {0, 25, 50, 75, 99})
        EXPECT_EQ(PixelAt(place, 99 - place), red) << place;
}

TEST_F(PainterTest, ASlicedPictureIsWholeHoweverItIsTurned) {
    WriteData("art/plate.svg",
              R"(<svg width="8" height="8" data-border="4"><rect width="8" height="8" fill="#f00"/></svg>)");
    Show(R"(<Canvas/><Node name="plate"><Image sprite="plate"/><RectTransform size="99 100"/></Node>)");
    // Turns the plate by a tiny angle, as rounding errors of a camera can do. No part of the picture may be missing
    // then, although the plate's left and right sides are halfway between two pixels.
    Get<RectTransform>("plate").Node().SetLocalEulerAngles({0, 0, -0.0005f});
    painter.Paint();
    // Leaves out pixels 0 and 99, which the plate covers only by half: it is 99 wide and centred,
    // so it reaches from 0.5 to 99.5.
    for (int place = 1; place < 99; ++place)
        EXPECT_EQ(PixelAt(place, place), red) << place;
    Get<RectTransform>("plate").Node().SetLocalEulerAngles({0, 0, 30});
    painter.Paint();
    EXPECT_EQ(PixelAt(50, 50), red);
}

TEST(PagePackerTest, BlocksNeverOverlapAndAllRoomIsGivenBack) {
    PagePacker packer;
    std::vector<PixelBlock> blocks;
    // Blocks that merely touch do not overlap: one that ends at x 10 and one that starts there
    // fail the strict comparison.
    const auto overlaps = [](const PixelBlock& a, const PixelBlock& b) {
        return a.corner.x < b.corner.x + b.size.x && b.corner.x < a.corner.x + a.size.x &&
               a.corner.y < b.corner.y + b.size.y && b.corner.y < a.corner.y + a.size.y;
    };
    // The fixed seed makes a failure repeatable.
    Random random(7);
    for (int step = 0; step < 3000; ++step) {
        const Vector2Int size{random.Range(1, 600), random.Range(1, 600)};
        if (const std::optional<Vector2Int> corner = packer.Reserve(size)) {
            const PixelBlock block{*corner, size};
            EXPECT_LE(std::max(corner->x + size.x, corner->y + size.y), PagePacker::side);
            ASSERT_TRUE(std::ranges::none_of(blocks, [&](const PixelBlock& each) { return overlaps(each, block); }));
            blocks.push_back(block);
        } else {
            // Relies on `Range` leaving out its upper bound, as `begin() + size()` would be past
            // the last block. There must also be a block to remove, so an empty page has to accept
            // any size drawn above.
            const auto removedBlock = blocks.begin() + random.Range(0, static_cast<int>(blocks.size()));
            packer.GiveBack(*removedBlock);
            blocks.erase(removedBlock);
        }
    }
    for (const PixelBlock& block : blocks)
        packer.GiveBack(block);
    // A block as large as the page fits only if the returned pieces have merged into one free area
    // again.
    EXPECT_TRUE(packer.Reserve({PagePacker::side, PagePacker::side}));
}

} // namespace
} // namespace Engine
