/*
 * Plays through a storehouse dialog with two tabs, a grid of 500 goods and a page of controls, and
 * checks what reaches its populator. The fixture registers the populator type and writes the views
 * as XML data, and Open presents the dialog. From then on a test acts through the player, the
 * callbacks add lines to heard, and TakeHeard returns these lines and clears them. The last two
 * tests look at blocking during server calls and at objects left over after closing.
 */
#include "engine/assets/assets.h"
#include "engine/data/type_registry.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/api/api_status_manager.h"
#include "runtime/fields.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The blocker settings and the spinner test share this path, so the dialog treats the test's call
// as its own.
constexpr const char* sellPath = "game/storehouse/sell/";

/// Fills a view with a long grid of goods and a page of controls, and records what the player does there.
class StorehousePopulator final : public ViewWidgetPopulator {
public:
    std::vector<std::string> heard;

protected:
    void RuntimeInitialize() override {
        // Each entry is the callback's name and its first argument, so a tap on the fifth crate
        // gives "on_pick 4". The lambda copies the name, because the loop variable is gone when
        // the callback runs.
        for (const std::string name : {"on_tab", "on_pick", "on_toggle", "on_slide", "on_name", "on_expand"})
            AddCallback(name,
                        [this, name](const ListRef& args) { heard.push_back(name + " " + args.Get(0).ToString()); });
        // This callback leaves no entry in heard, so the confirmation test can expect an empty
        // list after tapping Sell All.
        AddCallback("on_sell", [] {
            ConfirmationPopupController::Instance().Show("Sell All", "Sell everything in the storehouse?", nullptr,
                                                         "Sell", "Keep");
        });
    }

    void StartRuntimePopulating() override {
        const DictionaryRef settings{
            {"tab_title", "Settings"},
            {"amount", DictionaryRef{{"min_value", 0}, {"max_value", 9}, {"value", 0}}},
            {"expand", DictionaryRef{{"button_params", DictionaryRef{{"cost", "900"}}}}},
            {"expand_args", ListRef{"barn"}},
            {"burn", DictionaryRef{{"button_state", "disabled"}, {"button_params", DictionaryRef()}}}};
        // The order must match the tabs and pages in the XML: entry 0 fills the goods page, and
        // entry 1 the settings page, which is reported as "on_tab 1".
        widgetData["tabs"] = ListRef{DictionaryRef{{"tab_title", "Goods"}, {"cells", Goods()}}, settings};
    }

private:
    static ListRef Goods() {
        constexpr std::array pictures{"🪵", "🍯", "🧀", "🍎", "🧶", "🐟", "🌾"};
        const ListRef goods;
        // Crate 10, for example, gets picture 3, since 10 % 7 is 3, and the count 40 + 10 * 137 =
        // 1410. Crates 1, 6, 11 and so on have a fresh value above zero.
        for (int index = 0; index < 500; ++index) {
            goods.Add(DictionaryRef{{"name", Format("Crate {0}", index)},
                                    {"icon", std::string("emoji:") + pictures[index % pictures.size()]},
                                    {"count", Format("{0:n0}", 40 + index * 137)},
                                    {"fresh", index % 5 == 1 ? index : 0}});
        }
        return goods;
    }
};

class DialogTest : public JourneyTest {
protected:
    DialogTest() {
        TypeRegistry::Instance().Add<StorehousePopulator>();
        WriteData("views/sky.xml", R"(<Node><Camera background="#A8DCFF" layers="Default"/></Node>)");
        WriteData("settings/selling.xml", Format(R"(<InputBlockerHandle urls="{0}"/>)", sellPath));
        WriteData("views/storehouse.xml", R"(
            <Dialog populator="StorehousePopulator" title="Storehouse" icon="emoji:📦" blocker="Selling">
              <Tabs key="tabs" call="on_tab">
                <Tab slot="tabs"/>
                <Tab slot="tabs"/>
                <Page>
                  <Grid name="Shelves" key="cells"><Cell template="Kit/GalleryCell" columns="3" call="on_pick"/></Grid>
                </Page>
                <Page>
                  <Toggle label="Sell by itself" call="on_toggle"/>
                  <Slider key="amount" call="on_slide" steppers="true"/>
                  <Input name="Sign" placeholder="Write a sign" submitCall="on_name"/>
                  <StateButton state="expand" key="cost" call="on_expand" args="expand_args"/>
                  <StateButton state="burn" label="Burn" call="on_expand"/>
                </Page>
              </Tabs>
              <Button label="Sell All" style="reward" call="on_sell"/>
            </Dialog>)");
    }

    // Consumes the entry for the tab that is selected on opening, so that a test starts with an
    // empty record. The sky view comes first and supplies the camera.
    void Open() {
        Assets::Instantiate("Sky");
        populator = Present(storehouse)->GetComponent<StorehousePopulator>();
        EXPECT_THAT(TakeHeard(), ElementsAre("on_tab 0"));
    }

    std::vector<std::string> TakeHeard() { return std::exchange(populator->heard, {}); }

    const ViewLayerPair storehouse{"Storehouse", "dialog"};
    Handle<StorehousePopulator> populator;
};

TEST_F(DialogTest, ATappedCellOfALongGridReportsItsIndex) {
    Open();
    player.SaveScreenshot("dialog_grid");
    player.Tap("Crate 4");
    // Labels match complete texts, so the visible "Crate 4" doesn't count as "Crate 41". With
    // three columns, crate 41 lies in row 13, counted from 0, and must be scrolled to.
    EXPECT_FALSE(player.Sees("Crate 41"));
    player.ScrollTo("Shelves", "Crate 41");
    player.Tap("Crate 41");
    EXPECT_THAT(TakeHeard(), ElementsAre("on_pick 4", "on_pick 41"));
    EXPECT_FALSE(player.Sees("Crate 4"));
}

TEST_F(DialogTest, AConfirmationBlocksTheDialogAndBackClosesOneAfterTheOther) {
    Open();
    player.Tap("Sell All");
    player.WaitForView("Common/ConfirmationPopup");
    player.SaveScreenshot("dialog_confirmation");
    // Tap would throw an error for these covered labels, so TapAt taps their positions instead.
    for (const char* beneath : {"Crate 0", "Settings", "Close"})
        player.TapAt(beneath);
    EXPECT_THAT(TakeHeard(), IsEmpty());
    EXPECT_TRUE(player.CanTap("Keep"));

    player.PressBack();
    EXPECT_FALSE(player.Sees("Keep"));
    player.Tap("Crate 0");
    EXPECT_THAT(TakeHeard(), ElementsAre("on_pick 0"));

    player.PressBack();
    EXPECT_THAT(player.ShownTexts(), IsEmpty());
}

TEST_F(DialogTest, TheControlsOfAnotherTabReachThePopulator) {
    Open();
    player.Tap("Settings");
    EXPECT_FALSE(player.Sees("Crate 0"));
    player.Tap("Sell by itself");
    // The slider starts at 0 in a range from 0 to 9, so one step gives "on_slide 1".
    player.Tap("More");
    player.Type("Sign", "Fresh honey");
    player.PressEnter();
    player.Tap("900");
    // Burn is disabled, so Tap would throw. It shares on_expand with the button that costs 900,
    // and the list below has room for that button's entry alone.
    player.TapAt("Burn");
    EXPECT_THAT(TakeHeard(),
                ElementsAre("on_tab 1", "on_toggle True", "on_slide 1", "on_name Fresh honey", "on_expand barn"));

    player.SaveScreenshot("dialog_controls");
    player.Tap("Close");
    EXPECT_FALSE(player.SeesView("Storehouse"));
}

TEST_F(DialogTest, ASpinnerBlocksItDuringAPurchaseOrItsOwnCall) {
    Open();
    // One path belongs to a purchase and the other to the dialog's own blocker. Each round ends
    // its call with the same path, so the next one starts unblocked.
    for (const char* path : {"game/purchase/buy_local_store_product/", sellPath}) {
        SCOPED_TRACE(path);
        APIStatusManager::Instance().RegisterOnGoingCall(path, {});
        player.WaitFor("Input Blocker Visual");
        player.Advance(0.3);
        player.SaveScreenshot("dialog_blocked");
        EXPECT_FALSE(player.CanTap("Sell All"));

        // The dialog must stay blocked until the call has ended, even if another view opens and closes in front of it.
        const Handle<ViewController> inFront = Present({"Storehouse", "modal"});
        ViewManager::Instance().DismissView(inFront->viewHash);
        player.Advance(1);
        EXPECT_FALSE(player.CanTap("Sell All"));

        APIStatusManager::Instance().UnregisterOnGoingCall(path, {});
        player.Settle();
        EXPECT_FALSE(player.Sees("Input Blocker Visual"));
        EXPECT_TRUE(player.CanTap("Sell All"));
    }
}

TEST_F(DialogTest, ClosingItWhileItOrItsPicturesLoadLeavesNothingBehind) {
    const auto closeAfter = [&](int frames) {
        const ViewHash hash = ViewManager::Instance().PresentView(storehouse);
        RunFrames(frames);
        ViewManager::Instance().DismissView(hash);
        player.Advance(1);
    };
    // The view fills caches when it opens for the first time. So the objects are counted only after that.
    closeAfter(30);
    const auto before = Object::LiveCount();
    // With 0 frames the view is dismissed before any frame has run. The later rounds interrupt it
    // after one to four frames.
    for (int frames = 0; frames < 5; ++frames) {
        closeAfter(frames);
        EXPECT_EQ(Object::LiveCount(), before) << "after " << frames << " frames";
        EXPECT_THAT(player.ShownTexts(), IsEmpty());
    }
}

} // namespace
} // namespace Pellory
