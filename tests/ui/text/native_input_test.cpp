#include "engine/canvas/canvas_group.h"
#include "engine/controls/button.h"
#include "engine/text/input_field.h"
#include "tests/support/log_capture.h"
#include "tests/ui/view_fixture.h"
#include "ui/text/native_edit_controller.h"
#include "ui/text/native_input_field.h"

namespace Nuvo {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;

// Claims to create native controls, so that the field takes the native path, and stores the
// instructions in order instead of carrying them out.
struct RecordingBridge : DummyNativeEditBridge {
    bool CreatesControls() const override { return true; }
    std::optional<std::string> UpdateNativeEdit(int, const std::string& instruction) override {
        sent.push_back(instruction);
        return std::nullopt;
    }

    std::vector<std::string> sent;
};

class NativeInputTest : public ViewTest {
protected:
    NativeInputTest() {
        // Instant transitions keep the views from moving by themselves, which would disturb the
        // measured positions.
        WriteData("views/cover.xml", R"(<Node><ViewController transition="Transitions/Instant"/></Node>)");
        WriteData("views/chat.xml", R"(<Node><ViewController transition="Transitions/Instant"/><WidgetModel/>
          <Node name="Field"><RectTransform anchor="stretch"/><Component of="Image"/><CanvasGroup/><EmojiInputField/>
            <NativeInputField animateWithKeyboard="true" onKeyboardChange="@self.OnKeyboardChange"/>
            <NativeInputWidget animateWithKeyboardStyle="translate"/>
            <Node><RectTransform anchor="top_right" size="375 667"/><EmojiText/></Node>
          </Node>
          <Node name="Send"><Component of="Button"/><NativeButton/></Node>
        </Node>)");
    }

    void OpenChat(Ref<NativeEditBridge> bridge) {
        // The controller comes before the view, so that it is there when the field and the button
        // start up and need it.
        controller = SceneNode::Create("Native")->AddComponent<NativeEditController>(bridge);
        chat = Show("Chat");
        RunFrames();
        field = chat->GetComponentInChildren<NativeInputField>();
        field->onValueChanged.Add([this](std::string text) { heard.push_back("changed " + text); });
        field->onSubmit.Add([this](std::string text) { heard.push_back("submit " + text); });
    }

    // Empties the record as it reads it, so a check sees just what was sent since the one before.
    std::vector<std::string> TakeSent() { return std::exchange(plugin->sent, {}); }

    Ref<RecordingBridge> plugin = New<RecordingBridge>();
    Handle<NativeEditController> controller;
    Handle<ViewController> chat;
    Handle<NativeInputField> field;
    std::vector<std::string> heard;
};

TEST_F(NativeInputTest, WithoutAPluginItWorksThroughItsEditorInRawText) {
    OpenChat(New<DummyNativeEditBridge>());
    input.Tap(field->Node());
    input.Type("hi😀");
    EXPECT_EQ(field->GetText(), "hi😀");
    field->SetText("");
    // Setting the same text again is no change and must not be reported. The typed text also
    // arrives as one change, not one for each character.
    field->SetText("");
    field->SetInteractable(false);
    input.Type("unheard");
    EXPECT_THAT(heard, ElementsAre("changed hi😀", "changed "));
}

TEST_F(NativeInputTest, ANativeFieldIsCreatedOverItsLabelAndFollowsItsViewAndGroups) {
    OpenChat(plugin);
    // The creation must be the first instruction sent; later ones refer to the control by its
    // sender id.
    const Value creation = Json::Parse(TakeSent().at(0));
    EXPECT_THAT(creation.AsDictionary().Keys(),
                ElementsAre("instruction", "textColor_r", "textColor_g", "textColor_b", "textColor_a", "font",
                            "fontSize", "contentType", "align", "multiline", "submitOnReturn", "animateWithKeyboard",
                            "x", "y", "width", "height", "senderId"));
    // The rect is sent as fractions of the screen with y counted from the top. It is that of the
    // label, 375 by 667 in the top right corner of a 750 by 1334 canvas, and not that of the
    // field, which fills the view.
    for (const auto& [key, fraction] : {std::pair{"x", 0.5}, {"y", 0}, {"width", 0.5}, {"height", 0.5}})
        EXPECT_NEAR(creation.Get(key).As<double>(), fraction, 1e-4) << key;
    field->SetText("draft");

    const Handle<ViewController> cover = Show("Cover");
    // A native control would be drawn over the covering view, so it has to be hidden. This call
    // also clears the record, which means that the text found after the cover is dismissed was
    // sent afresh.
    EXPECT_THAT(TakeSent(), Contains(R"({"instruction":"SetVisible","visible":false,"senderId":1})"));
    Views().DismissView(cover->viewHash);
    RunFrames();
    EXPECT_TRUE(field->IsNativeVisible());
    EXPECT_THAT(TakeSent(), Contains(R"({"instruction":"Text_SetText","text":"draft","senderId":1})"));

    field->GetComponent<CanvasGroup>()->SetInteractable(false);
    EXPECT_THAT(TakeSent(), ElementsAre(R"({"instruction":"SetInteractable","interactable":false,"senderId":1})"));
    // Destroying the field must remove the native control and also free its id in the controller,
    // or later messages would go to a dead receiver.
    field->DestroyImmediately();
    EXPECT_THAT(TakeSent(), Contains(R"({"instruction":"Text_Remove","senderId":1})"));
    EXPECT_FALSE(controller->GetReceiver(1));
}

TEST_F(NativeInputTest, ThePluginsMessagesReachTheirReceiversAndStraysAreLogged) {
    OpenChat(plugin);
    chat->GetComponentInChildren<Button>()->onClick.Add([this] { heard.push_back("click"); });
    LogCapture log;
    controller->OnNativeEditUpdate(R"({"instruction":"Text_Change","text":"a","senderId":1})");
    // The submitted text becomes the field's text without a separate change report.
    controller->OnNativeEditUpdate(R"({"instruction":"Text_Submit","text":"ab","senderId":1})");
    controller->OnNativeEditUpdate(R"({"instruction":"Button_Click","senderId":2})");
    // The first of these strays has no sender id, the second names an id that nobody holds. Both
    // are logged and dropped, and the field's text stays as it was.
    controller->OnNativeEditUpdate(R"({"instruction":"Text_Change","text":"x"})");
    controller->OnNativeEditUpdate(R"({"instruction":"Text_Change","text":"x","senderId":3})");
    EXPECT_THAT(heard, ElementsAre("changed a", "submit ab", "click"));
    EXPECT_EQ(field->GetText(), "ab");
    EXPECT_THAT(log.TakeMessages(), ElementsAre(EndsWith("without sender id"), EndsWith("Couldn't find receiver 3")));
}

TEST_F(NativeInputTest, TheViewRisesWithTheKeyboardAndReturnsToWhereItFirstWas) {
    OpenChat(plugin);
    const float home = chat->Node().LocalPosition().y;
    // The height is a fraction of the screen: 0.25 lifts the view by 333.5 units and 0.5 by 667.
    // The second lift is measured from the first position and not added to the one before, which
    // would give 1000.5. Hiding brings the view home even though the message still carries a
    // height.
    for (const auto& [show, height] : {std::pair{true, 0.25f}, {true, 0.5f}, {false, 0.5f}}) {
        controller->OnNativeEditUpdate(Json::Write(DictionaryRef{{"instruction", "ShowKeyboard"},
                                                                 {"show", show},
                                                                 {"keyboardHeight", height},
                                                                 {"animationDuration", 0.2},
                                                                 {"senderId", 1}}));
        // Longer than the 0.2 seconds of the animation, so the view has come to rest.
        RunSeconds(0.3);
        EXPECT_NEAR(chat->Node().LocalPosition().y - home, show ? height * 1334 : 0, 0.01f);
    }
}

} // namespace
} // namespace Nuvo
