/*
 * Draws one page that shows the effects, graphics and scrolling lists together, checks a few of
 * its pixels and saves it as a picture for people to look at. The kit defines templates and the
 * gallery places them, so the kit has to be written before the gallery is shown.
 */
#include "engine/render/picture_file.h"
#include "engine/window/screenshot.h"
#include "tests/ui/effects_fixture.h"

namespace Nuvo {
namespace {

// A $name in a template is replaced by the attribute of that name, and the values on the Template
// tag are the defaults. A strip holds six tiles of 170 with five gaps of 16, which makes 1,100
// units, but shows 670, so 430 are left to scroll.
constexpr const char* kit = R"(<Kit>
  <Template tag="TestPlaced" at="0 0" size="100"><RectTransform anchor="top_left" pivot="0.5 0.5" offset="$at" size="$size"/><Slot/></Template>
  <Template tag="TestWords" at="0 0" text="" color="#334155" fontSize="26">
    <RectTransform offset="$at" size="300 40"/>
    <Component of="Text" text="$text" color="$color" fontSize="$fontSize" align="center" raycastTarget="false"/>
  </Template>
  <Template tag="TestSwatch" at="" type="" gradient="">
    <Apply template="TestPlaced" at="$at" size="150"/><Image/><GradientMeshEffect type="$type" gradient="$gradient"/>
    <TestWords at="0 -102" text="$type"/>
  </Template>
  <Template tag="TestTile" text="" color="">
    <RoundedRectGraphic radius="24" color="$color"/><TestWords text="$text" fontSize="72" color="#FFF"/>
  </Template>
  <Template tag="TestStrip" color="">
    <RectTransform size="670 150"/><Image color="#0000"/><ScrollRectEx horizontal="true" vertical="false"/>
    <Node><RectTransform anchor="left" size="1100 150"/><GridLayoutGroup cellSize="170 150" spacing="16"/>
      <TestTile text="🏠" color="$color"/><TestTile text="🌳" color="$color"/><TestTile text="🎁" color="$color"/>
      <TestTile text="🔑" color="$color"/><TestTile text="🚀" color="$color"/><TestTile text="🎨" color="$color"/>
    </Node>
  </Template>
</Kit>)";

// Places are measured from the top left corner with y pointing up, so y is negative, and they give
// the centre of an item. The swatch at 114 -285 is 150 wide and covers columns 39 to 189 around
// row 285 of the picture. The five strips with their gaps are 814 high in a view of 560, so the
// list can scroll too.
constexpr const char* gallery = R"(<Canvas/><Image color="#EEF2FF"/>
  <TestPlaced at="375 -90" size="560 70">
    <Component of="Text" text="Effects on an arc" fontSize="56" fontStyle="bold" align="center"/>
    <GradientMeshEffect gradient="#2563EB, #DB2777"/><ArcMeshEffect radius="520" wrapAngle="62"/>
  </TestPlaced>
  <TestSwatch at="114 -285" type="horizontal" gradient="#EF4444, #FACC15, #22C55E, #3B82F6"/>
  <TestSwatch at="288 -285" type="vertical" gradient="#FB923C, #EC4899, #6366F1"/>
  <TestSwatch at="462 -285" type="radial" gradient="#FEF08A, #F97316"/>
  <TestSwatch at="636 -285" type="diamond" gradient="0 #FFF, 0.7 #0D9488, 1 #0D9488"/>
  <TestPlaced at="215 -500" size="350 100">
    <RoundedRectGraphic radius="32" color="#1E3A8A"/><PelloryButton content="@face" normalOffset="0 8"/>
    <Node id="face"><RectTransform size="350 100"/><RoundedRectGraphic radius="32"/>
      <ButtonMeshEffect faceTop="#60A5FA" faceBottom="#2563EB"/><TestWords text="Rounded button" color="#FFF" fontSize="34"/>
    </Node>
  </TestPlaced>
  <TestPlaced at="488 -496" size="130"><RoundedCornerImage sprite="test_square" radius="44 8 44 8"/></TestPlaced>
  <TestPlaced at="646 -496" size="130"><RoundedCornerImage sprite="test_square" radius="65"/></TestPlaced>
  <TestPlaced at="375 -630" size="670 44"><CapsuleImage sprite="test_pill" color="#C7D2FE"/></TestPlaced>
  <TestPlaced at="375 -630" size="658 32"><PelloryProgressBar sprite="test_pill" color="#22C55E" fill="0.62"/></TestPlaced>
  <TestPlaced at="375 -1000" size="710 600"><RoundedRectGraphic radius="36"/>
    <Node name="outer"><RectTransform size="670 560"/><RectMask/><ScrollRectEx/>
      <Node><RectTransform anchor="top" size="670 900"/><GridLayoutGroup cellSize="670 150" spacing="16"/>
        <TestStrip color="#BAE6FD"/><TestStrip name="strip" color="#FDE68A"/><TestStrip color="#FBCFE8"/>
        <TestStrip color="#BBF7D0"/><TestStrip color="#DDD6FE"/>
      </Node>
    </Node>
  </TestPlaced>)";

TEST_F(EffectsTest, TheGalleryIsDrawnAndSaved) {
    WriteData("kit/gallery.xml", kit);
    Show(gallery);
    const Vector2 strip = InputDriver::PointOf(NodeNamed("strip"));
    // The sideways drag moves the tiles of this strip. The next one starts on the same strip but
    // goes upwards, where the strip cannot scroll, so it is left to the list around it.
    input.Drag(strip, strip + Vector2{-230, 0});
    input.Drag(strip, strip + Vector2{0, 70});

    const Bitmap picture = Screenshot::Capture();
    // Both columns lie 3 pixels inside the swatch. The red part of the first colour, EF, is 239,
    // and that of the last, 3B, is 59, so the limits leave some room for blending.
    EXPECT_GT(picture.At(42, 285).r, 220) << "the horizontal gradient begins red";
    EXPECT_LT(picture.At(186, 285).r, 80) << "and ends blue";
    // The face rests 8 units above its button and covers rows 442 to 542, so both samples lie near
    // its ends. Green goes from 165 at the top to 99 at the bottom, which leaves ample room for a
    // difference of 30.
    EXPECT_GT(picture.At(215, 450).g, picture.At(215, 535).g + 30) << "the button is lighter at the top";
    // The picture goes next to the test program, whatever the working directory is. The link in
    // /proc exists on Linux; where it is missing, read_symlink throws and the test fails.
    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "screenshots";
    std::filesystem::create_directories(folder);
    PictureFile::SavePng(picture, folder / "effects.png");
}

} // namespace

} // namespace Nuvo
