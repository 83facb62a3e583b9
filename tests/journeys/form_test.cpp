/*
 * Checks forms: moving between fields, text of several lines, a dropdown, tab badges, guidance to
 * linked controls and a popup with a long message. FormPopulator supplies the data that the XML
 * refers to by key, and records its callbacks in heard. Open must run before a test reads the
 * populator, since it sets the handle. The popup test does without the form and shows an alert
 * directly.
 */
#include "engine/controls/dropdown.h"
#include "engine/data/type_registry.h"
#include "engine/text/input_field.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/view_widget_populator.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/navigation/navigation_link.h"

namespace Pellory {
namespace {

using testing::ElementsAre;

/// Records the callbacks that the controls of a form call, with their arguments.
class FormPopulator final : public ViewWidgetPopulator {
public:
    std::vector<std::string> heard;

protected:
    void RuntimeInitialize() override {
        for (const std::string name : {"on_note", "on_send"})
            AddCallback(name, [this, name](const ListRef& args) {
                // All arguments follow the name, separated by spaces. An empty list leaves the
                // bare name, as in "on_send".
                heard.push_back(name);
                for (const Value& argument : args)
                    heard.back() += " " + argument.ToString();
            });
        widgetData["details"] = DictionaryRef();
        widgetData["note_args"] = ListRef{"Willow"};
        // The link "send room" names this room key, so a hint has to fit the room as well as the
        // name.
        widgetData["navigation_link_params"] = DictionaryRef{{"room", "kitchen"}};
        widgetData["tabs"] = ListRef{DictionaryRef{{"tab_title", "Letters"}, {"tab_badge_count", 0}},
                                     DictionaryRef{{"tab_title", "Parcels"}, {"tab_badge_count", 3}}};
    }
};

class FormTest : public JourneyTest {
protected:
    FormTest() {
        TypeRegistry::Instance().Add<FormPopulator>();
        // The delimiter xml is needed because the onSubmit attribute contains a closing
        // parenthesis followed by a quote, which would end a plain raw string.
        WriteData("views/form.xml", R"xml(
            <Dialog populator="FormPopulator" title="Form">
              <Input name="Street" submitCall="on_note" onSubmit="@hidden.OnSubmit(); @send.OnSubmit()"/>
              <Input name="Gate Code"><InputField contentType="Password"/></Input>
              <Input name="Note" lineType="MultiLineNewline" height="200" endEditCall="on_note" args="note_args"/>
              <Dropdown name="Order"><Component of="Dropdown" options="By name, By rank, By age"/></Dropdown>
              <Button id="hidden" label="Hidden" call="on_note" active="false"/>
              <Button id="send" label="Send" call="on_send" link="send room"/>
              <Row scope="details"><Button label="Help" link="help"/></Row>
              <Tabs key="tabs">
                <Tab slot="tabs"/>
                <Tab slot="tabs" link="parcels"/>
                <Page/>
                <Page/>
              </Tabs>
            </Dialog>)xml");
    }

    void Open() { populator = Present({"Form", "dialog"})->GetComponent<FormPopulator>(); }

    static std::string TextIn(std::string_view field) {
        return JourneyDriver::Find(field).GetComponent<InputField>()->GetText();
    }

    Handle<FormPopulator> populator;
};

TEST_F(FormTest, TabLeadsFromFieldToFieldAndEnterPressesTheButton) {
    Open();
    player.Type("Street", "Elm Lane");
    // Keys pressed through the input itself don't settle, so the test lets the focus move before
    // it types on.
    player.input.PressKey(Key::Tab);
    player.Settle();
    player.input.Type("1234");
    EXPECT_EQ(TextIn("Street"), "Elm Lane");
    EXPECT_EQ(TextIn("Gate Code"), "1234");
    player.input.PressKey(Key::Tab, /*shift=*/true);
    player.Settle();
    // Shift and Tab have led back to Street. Enter submits it, and its onSubmit then addresses two
    // buttons: the inactive one adds nothing, and the other adds "on_send".
    player.PressEnter();
    EXPECT_THAT(populator->heard, ElementsAre("on_note Elm Lane", "on_send"));
}

TEST_F(FormTest, SeveralLinesAreReportedAfterTheArguments) {
    Open();
    player.Type("Note", "Dear");
    player.PressEnter();
    // The player's own Type would replace the first line, so the second is typed through the input
    // directly. Leaving the field then reports the text once, after "Willow" from note_args.
    player.input.Type("neighbour");
    player.SaveScreenshot("form");
    player.Tap("Street");
    EXPECT_THAT(populator->heard, ElementsAre("on_note Willow Dear\nneighbour"));
}

TEST_F(FormTest, ADropdownOffersItsOptionsInFrontOfEverything) {
    Open();
    player.Tap("By name");
    player.SaveScreenshot("form_dropdown");
    player.Tap("By age");
    Dropdown& order = *player.Find("Order").GetComponent<Dropdown>();
    // The options count from 0, so "By age" is 2.
    EXPECT_EQ(order.GetValue(), 2);
    EXPECT_FALSE(player.Sees("By rank"));

    player.Tap("By age");
    // Setting the same options while the list is open must not close it.
    order.SetOptions(order.Options());
    EXPECT_TRUE(player.Sees("By rank"));
    player.PressBack();
    EXPECT_FALSE(player.Sees("By rank"));
    EXPECT_TRUE(player.SeesView("Form"));
}

TEST_F(FormTest, ATabShowsItsBadge) {
    Open();
    EXPECT_TRUE(player.Sees("3"));
    EXPECT_FALSE(player.Sees("0"));
}

TEST_F(FormTest, GuidanceLeadsToAnyLinkedControlUntilItIsUsed) {
    Open();
    NavigationController& navigation = NavigationController::Instance();
    for (const auto& [name, label] : {std::pair{"send", "Send"}, {"help", "Help"}, {"parcels", "Parcels"}}) {
        SCOPED_TRACE(name);
        navigation.SetNavigationTarget(New<NavigationHint>(DictionaryRef{{"name", name}, {"room", "Kitchen"}}));
        player.Settle();
        EXPECT_TRUE(player.Sees("Navigation Pointer"));
        player.SaveScreenshot(Format("link_{0}", name));
        player.Tap(label);
        EXPECT_FALSE(navigation.NavigationTarget());
    }
    // The Send link has the right name but the room kitchen, so nothing matches. In the loop
    // above, "Kitchen" fits it in spite of the capital letter.
    navigation.SetNavigationTarget(New<NavigationHint>(DictionaryRef{{"name", "send"}, {"room", "attic"}}));
    EXPECT_FALSE(navigation.CurrentNavigationLink());
}

TEST_F(FormTest, APopupThatIsTooHighScrollsAndKeepsItsButtonInReach) {
    std::string message;
    for (int line = 1; line <= 60; ++line)
        message += Format("Line {0} of what the server had to say.\n", line);
    AlertPopupController::Instance().Show("Error", message, "Re-Login");
    player.WaitForView("Common/AlertPopup");
    player.SaveScreenshot("popup_too_high");
    // The button must be in reach before the 60 lines are scrolled, and again afterwards.
    EXPECT_TRUE(player.CanTap("Re-Login"));
    player.Scroll("Body", 600);
    player.SaveScreenshot("popup_scrolled");
    player.Tap("Re-Login");
    EXPECT_FALSE(player.SeesView("Common/AlertPopup"));
}

} // namespace
} // namespace Pellory
