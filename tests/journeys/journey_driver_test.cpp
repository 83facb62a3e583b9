/*
 * Tests the player driver itself on a small form: it types into a field, scrolls to a button at
 * the end of a list, and tries that button while it is free, covered and disabled. Tap must throw
 * where TapAt goes ahead, and a single tap may reach the button.
 */
#include "engine/controls/button.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

class JourneyDriverTest : public JourneyTest {
protected:
    JourneyDriverTest() {
        // The content is 2000 high in a list of 400, and its button sits at the bottom, so "Last"
        // is out of sight until the list is scrolled.
        WriteData("views/form.xml", R"(
            <Node layer="UI">
              <ViewController/>
              <Node name="Tag" position="0 500 0">
                <Component of="Image"/><InputField text="OLD" validator="validator:tag"/>
                <Node><Component of="Text"/></Node>
              </Node>
              <Node name="List">
                <RectTransform size="400 400"/><Component of="Image"/><RectMask/><ScrollView/>
                <Node>
                  <RectTransform anchor="Top" size="400 2000"/>
                  <Node>
                    <RectTransform anchor="Bottom" size="300 100"/><Component of="Image"/><Component of="Button"/>
                    <Node><Component of="Text" text="&lt;b>Last&lt;/b>" richText="true" raycastTarget="false"/></Node>
                  </Node>
                </Node>
              </Node>
            </Node>)");
        WriteData("views/cover.xml", R"(<Node layer="UI"><ViewController/></Node>)");
    }
};

TEST_F(JourneyDriverTest, TypesScrollsAndTapsOnlyWhatAPlayerCould) {
    Present({"Form", "dialog"});
    player.Type("Tag", "new");
    player.PressEnter();
    EXPECT_TRUE(player.Sees("NEW"));

    EXPECT_FALSE(player.Sees("Last"));
    player.ScrollTo("List", "Last");
    // No such text exists, so this scrolls to the end and throws. "Last" sits there and stays
    // visible for the steps below.
    EXPECT_THROW(player.ScrollTo("List", "Beyond"), InvalidOperationError);
    int taps = 0;
    const Handle<Button> button = player.Find("Last").GetComponentInParent<Button>();
    button->onClick.Add([&] { ++taps; });
    player.Tap("Last");

    Present({"Cover", "modal"});
    EXPECT_THROW(player.Tap("Last"), InvalidOperationError);
    // The view in front takes this tap, so the count stays at 1.
    player.TapAt("Last");
    player.PressBack();
    EXPECT_TRUE(player.CanTap("Last"));
    button->SetInteractable(false);
    EXPECT_FALSE(player.CanTap("Last"));
    EXPECT_EQ(taps, 1);
}

} // namespace

} // namespace Pellory
