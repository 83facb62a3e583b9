/*
 * Checks when the alert and the confirmation popup run their actions, what they show, and how the
 * back button treats them. The fixture writes small popups of its own, opens them through the
 * shipped controllers, and uses them through `player`. Actions made by `Note` write to `events`
 * how many prompts were still open, which shows whether closing came before answering.
 */
#include "engine/frame/frame_loop.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Replaces the shipped popups by simple ones, so that the tests don't depend on how the shipped ones look.
class PopupTest : public JourneyTest {
protected:
    // The files must be there before a popup is first opened, so they are written in the
    // constructor, which runs ahead of `SetUp`.
    PopupTest() {
        WriteData("views/common/alert_popup.xml", Popup("AlertPopupPopulator", Button("btn_text", "dismiss_view", 0)));
        WriteData("views/common/confirmation_popup.xml",
                  Popup("ConfirmationPopupPopulator", Button("btn_text", "on_confirm", 0) +
                                                          Button("cancel_btn_text", "dismiss_view", -100) +
                                                          Label("image_description", 100)));
    }

    static std::string Label(std::string_view key, int y, std::string_view more = {}) {
        return Format(R"(<Node position="0 {1} 0"><Component of="Text"/><PlainTextWidget key="{0}"/>{2}</Node>)", key,
                      y, more);
    }

    // A button is a label with two more components on the same node, so `player` can find it by
    // its text.
    static std::string Button(std::string_view key, std::string_view call, int y) {
        return Label(key, y, Format(R"(<Component of="Button"/><ButtonWidget call="{0}"/>)", call));
    }

    static std::string Popup(std::string_view populator, std::string_view content) {
        return Format(R"(<Node layer="UI"><ViewController/><{0}/>{1}{2}</Node>)", populator, Label("message", 200),
                      content);
    }

    // The views are counted when the action runs, not when it is made, so "closed, 0 up" means
    // that the popup had gone by then.
    Completion<> Note(std::string event) {
        return [this, event] {
            events.push_back(Format("{0}, {1} up", event, ViewManager::Instance().GetViewCountInLayer("prompt")));
        };
    }

    void Ask(const ConfirmationOptions& options = {}) {
        ConfirmationPopupController::Instance().Show("Title", "Sure?", Note("confirmed"), "Yes", "No", options);
        player.Settle();
    }

    std::vector<std::string> events;
};

TEST_F(PopupTest, AnAlertRunsItsActionWhenItClosesButNotWhenItIsCovered) {
    AlertPopupController::Instance().Show("Error", "No luck", "Okay", Note("closed"));
    player.WaitFor("No luck");
    Ask();
    EXPECT_FALSE(player.CanTap("Okay"));
    // Back closes the confirmation, which lies on top. Neither its action nor that of the covered
    // alert may run.
    player.PressBack();
    EXPECT_THAT(events, IsEmpty());

    player.Tap("Okay");
    EXPECT_THAT(events, ElementsAre("closed, 0 up"));
}

TEST_F(PopupTest, AConfirmationClosesBeforeItsOneAnswerRuns) {
    Ask({.onDismiss = Note("declined")});
    player.Tap("No");
    EXPECT_THAT(std::exchange(events, {}), ElementsAre("declined, 0 up"));

    Ask({.onDismiss = Note("declined")});
    const auto populator = player.Find("Yes").GetComponentInParent<ConfirmationPopupPopulator>();
    // The callbacks are called directly, with no frame between them, as if the player had tapped
    // several times at once. The first answer must win.
    for (const char* answer : {"on_confirm", "on_confirm", "dismiss_view"})
        populator->GetCallback(answer)({});
    EXPECT_THAT(events, ElementsAre("confirmed, 0 up"));
}

TEST_F(PopupTest, ThePriceKeepsFallingAfterTheConfirmationWasCovered) {
    int price = 8;
    Ask({.imageDescription = "9", .getImageDescription = [&] { return ToText(price); }});
    player.WaitFor("8");
    AlertPopupController::Instance().Show("Error", "No luck", "Okay");
    player.WaitFor("No luck");
    player.Tap("Okay");
    // The popup has to ask the callback again within 1.1 seconds, although it was covered in
    // between.
    price = 7;
    player.Advance(1.1);
    EXPECT_TRUE(player.Sees("7"));
}

TEST_F(PopupTest, ATemplateFormatsItsMessageAndAnUnknownTypeShowsNothing) {
    ConfirmationPopupController::Instance().popups.Remove(ConfirmationPopupType::Currency);
    Ask({.type = ConfirmationPopupType::Currency});
    EXPECT_THAT(log.TakeErrors(),
                ElementsAre(testing::HasSubstr("Confirmation popup of type 'Currency' cannot be found.")));

    const auto texts =
        FromJson<Ref<ConfirmationPopupTemplate>>(R"({"message": "Sell {0}?", "ok": "Sell", "cancel": "Keep"})");
    // The argument looks like a placeholder itself and must come out unchanged, so "Sell {0}?"
    // becomes "Sell {1}?".
    ConfirmationPopupController::Instance().Show(*texts, Note("sold"), {"{1}"});
    player.Settle();
    EXPECT_THAT(player.ShownTexts(), ElementsAre("Sell {1}?", "Sell", "Keep"));
}

TEST_F(PopupTest, BackWithNothingToCloseAsksBeforeLeaving) {
    player.PressBack();
    EXPECT_TRUE(player.Sees("Your neighbours will be missing you."));
    // The second press closes the question without leaving. The third asks again.
    player.PressBack();
    EXPECT_THAT(player.ShownTexts(), IsEmpty());
    EXPECT_FALSE(FrameLoop::IsQuitRequested());

    player.PressBack();
    player.Tap("Continue");
    EXPECT_TRUE(FrameLoop::IsQuitRequested());
}

} // namespace

} // namespace Pellory
