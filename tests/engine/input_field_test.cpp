/*
 * Tests a text field from the player's side: typing, selecting, the clipboard, submitting,
 * scrolling and the caret. The fixture builds a field with a label and a placeholder, and taps it,
 * so a test begins with the field focused. The field's callbacks append to `events`, which shows
 * their order. The label holds only what is visible, so it can differ from the field's text when
 * that is masked, scrolled or still being composed.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/data/instantiate.h"
#include "engine/input/event_system.h"
#include "engine/text/input_caret.h"
#include "engine/text/input_field.h"
#include "engine/text/text.h"
#include "tests/engine/engine_fixture.h"
#include "tests/engine/input_driver.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::StartsWith;

class InputFieldTest : public EngineTest {
protected:
    InputFieldTest() {
        const Handle<SceneNode> canvas = SceneNode::Create("Canvas");
        canvas->AddComponent<Canvas>();
        const Handle<SceneNode> node = SceneNode::Create("Field", canvas);
        label = SceneNode::Create("Label", node)->AddComponent<Text>();
        label->GetRectTransform().SetSizeDelta({200, 70});
        placeholder = SceneNode::Create("Placeholder", node)->AddComponent<Text>();
        field = node->AddComponent<InputField>();
        field->SetPlaceholder(placeholder);
        field->onValueChanged.Add([this](std::string text) { events.push_back("changed " + text); });
        field->onSubmit.Add([this](std::string text) { events.push_back("submit " + text); });
        field->onEndEdit.Add([this](std::string text) { events.push_back("end " + text); });
        RunFrames();
        // This overload waits until the field accepts taps, although it has only just appeared.
        player.Tap(*node);
    }

    // The position counts within the visible text of the label, not within the whole text of the
    // field.
    Vector2 ScreenPointOfCaret(int position) const {
        return label->Node().TransformPoint(Vector3::FromXY(label->Layout().CaretBox(position).Center())).XY();
    }

    std::string CopySelection() {
        player.PressKey(Key::C, false, true);
        return Input::Clipboard();
    }

    std::vector<std::string> events;
    InputDriver player{[this] { RunFrames(); }};
    Handle<Text> label;
    Handle<Text> placeholder;
    Handle<InputField> field;
};

TEST_F(InputFieldTest, AnEditEndsBySubmittingCancellingOrLeaving) {
    EXPECT_TRUE(Input::IsTyping());
    player.Type("<b>");
    // Typed markup is shown as it is: the tag counts as three characters instead of making the
    // text bold.
    EXPECT_EQ(label->Layout().CharacterCount(), 3);
    EXPECT_FALSE(placeholder->IsEnabled());
    player.PressKey(Key::Enter);
    player.Type("unheard");
    EXPECT_FALSE(Input::IsTyping());
    // Submitting also ends the edit, in this order. The text typed afterwards leaves no event.
    EXPECT_THAT(std::exchange(events, {}), ElementsAre("changed <b>", "submit <b>", "end <b>"));

    player.Tap(field->Node());
    player.Type("x");
    player.PressKey(Key::Escape);
    // The field has used up Escape to cancel the edit, so the game must not take it for a step
    // back as well.
    EXPECT_FALSE(EventSystem::WasBackPressed());
    // Cancelling restores the text from the start of the edit and reports this as another change.
    EXPECT_THAT(std::exchange(events, {}), ElementsAre("changed x", "changed <b>", "end <b>"));

    // Enter starts a new edit of the selected field. A single Delete then clears all three
    // characters, so the text must have been selected as a whole. Tapping elsewhere ends the edit
    // without submitting it.
    player.PressKey(Key::Enter);
    player.PressKey(Key::Delete);
    player.Tap(Vector2{1, 1});
    EXPECT_THAT(events, ElementsAre("changed ", "end "));
    EXPECT_TRUE(placeholder->IsEnabled());
}

TEST_F(InputFieldTest, CancellingKeepsWhatTheGameHasWrittenMeanwhile) {
    player.Type("sent");
    field->SetText("");
    player.Type("more");
    player.PressKey(Key::Escape);
    EXPECT_EQ(field->GetText(), "");
}

TEST_F(InputFieldTest, HearsNothingBeneathADialog) {
    player.Type("a");
    // Created after the field under the same parent, so it lies on top and blocks the keyboard
    // too. Escape is then free to mean a step back.
    const Handle<SceneNode> dialog = SceneNode::Create("Dialog", field->Node().Parent());
    dialog->AddComponent<Image>()->GetRectTransform().SetSizeDelta({700, 700});
    player.Type("b");
    player.PressKey(Key::Escape);
    EXPECT_TRUE(EventSystem::WasBackPressed());
    EXPECT_EQ(field->GetText(), "a");
    dialog->DestroyImmediately();
    // The field has kept its focus under the dialog, so typing goes on without another tap.
    player.Type("c");
    EXPECT_EQ(field->GetText(), "ac");
}

TEST_F(InputFieldTest, AListenerMayClearRefocusOrDestroyTheField) {
    field->onSubmit.Add([this](std::string) {
        // Clears and refocuses the field while it is still submitting. The end of that edit must
        // not undo the new focus.
        field->SetText("");
        field->ActivateInputField();
    });
    player.Type("hello");
    player.PressKey(Key::Enter);
    player.Type("again");
    EXPECT_EQ(field->GetText(), "again");

    // Destroys the field in the middle of its own report of a change. Typing must end with it.
    field->onValueChanged.Add([this](std::string) { field->Node().DestroyImmediately(); });
    player.Type("!");
    EXPECT_FALSE(Input::IsTyping());
}

TEST_F(InputFieldTest, TheCaretMovesAndErasesByGraphemesAndWords) {
    player.Type("one e\u0301👨\u200D👩\u200D👧🇺🇸");
    // Removes the whole flag, although it consists of two code points. The next step selects the
    // family, which is also a single grapheme.
    player.PressKey(Key::Backspace);
    player.PressKey(Key::Left, true);
    EXPECT_EQ(CopySelection(), "👨\u200D👩\u200D👧");
    // Only drops the selection and goes to its start. The jump by a word then stops before the
    // accented letter, after the four characters of "one ".
    player.PressKey(Key::Left);
    player.PressKey(Key::Left, false, true);
    EXPECT_EQ(field->CaretPosition(), 4);
    // Deletes the letter together with its combining accent. Then the family is cut, and pasted at
    // the start, where Backspace has nothing to erase.
    player.PressKey(Key::Delete);
    player.PressKey(Key::End, true);
    player.PressKey(Key::X, false, true);
    player.PressKey(Key::Home);
    player.PressKey(Key::Backspace);
    player.PressKey(Key::V, false, true);
    EXPECT_EQ(field->GetText(), "👨\u200D👩\u200D👧one ");
    // Position 3 is inside the family emoji, so the caret goes back to the start of it.
    field->SetCaretPosition(3);
    EXPECT_EQ(field->CaretPosition(), 0);
}

TEST_F(InputFieldTest, TakesOnlyWhatItsTypeAndLimitAllow) {
    using enum InputContentType;
    // Each case has a type, a limit (0 for none), the offered text and what remains of it. The
    // emoji counts as two towards the limit: "abc" has room for only one more, so the text ends
    // there, and even the "d" is dropped. Without a limit, Markup::maxLength still applies.
    const std::tuple<InputContentType, int, std::string, std::string> cases[] = {
        {Standard, 0, "a\tb\r\nc\x01\xFF", "abc\uFFFD"},
        {Standard, 4, "abc😀d", "abc"},
        {Standard, 4, "ab😀d", "ab😀"},
        {IntegerNumber, 0, "-1-x.23", "-123"},
        {DecimalNumber, 0, "1.2.3", "1.23"},
        {Alphanumeric, 0, "aé 1", "a1"},
        {Name, 0, "éMILE  o'Neil'2", "Émile O'Neil"},
        {EmailAddress, 0, "a..b+ @c@.d", "a.b+@c.d"},
        {Standard, 0, std::string(1'000'000, 'x'), std::string(Markup::maxLength, 'x')},
    };
    for (const auto& [type, limit, offered, taken] : cases) {
        field->SetContentType(type);
        field->SetCharacterLimit(limit);
        // Text must pass through the same filter whether the game sets it or the player types it.
        field->SetText(offered);
        EXPECT_EQ(field->GetText(), taken);
        field->SetText("");
        player.Type(offered);
        EXPECT_EQ(field->GetText(), taken);
    }
}

TEST_F(InputFieldTest, ARefusedCharacterLeavesTheSelectionAlone) {
    struct Capitals : InputValidator {
        // Returning 0 refuses a character. The digits come before 'a', so they are refused, and
        // "a1b" becomes "AB".
        char32_t Validate(std::u16string_view, int, char32_t c) override { return c >= 'a' ? c - 'a' + 'A' : 0; }
    };
    field->SetValidator(New<Capitals>());
    player.Type("a1b");
    field->SelectAll();
    // Typing normally replaces the selection. A refused character, or a field that is read-only,
    // must leave it as it is, though it can still be copied.
    player.Type("2");
    field->SetReadOnly(true);
    player.Type("c");
    player.PressKey(Key::Backspace);
    EXPECT_EQ(CopySelection(), "AB");
    EXPECT_THAT(events, ElementsAre("changed AB"));
}

TEST_F(InputFieldTest, APasswordIsNeitherShownNorCopiedAndACloneKeepsItSo) {
    field->SetContentType(InputContentType::Password);
    player.Type("secret");
    field->SelectAll();
    EXPECT_EQ(label->GetText(), "******");
    EXPECT_EQ(CopySelection(), "");
    // The clone has to mask its own label, too, without another edit.
    EXPECT_EQ(Instantiate(*field)->Label()->GetText(), "******");
}

TEST_F(InputFieldTest, CompositionIsShownButJoinsTheTextOnlyWhenCommitted) {
    player.Type("ab");
    player.PressKey(Key::Left);
    Input::FeedComposition("ni");
    RunFrames();
    // The composition appears at the caret, between the two letters. The committed text then takes
    // its place.
    EXPECT_EQ(label->GetText(), "anib");
    EXPECT_EQ(field->GetText(), "ab");
    player.Type("に");
    EXPECT_EQ(label->GetText(), "aにb");
}

TEST_F(InputFieldTest, ALongLineScrollsWithTheCaretAndWithADrag) {
    const std::string line = "start of a line that is far too long to its end";
    player.Type(line);
    EXPECT_THAT(label->GetText(), EndsWith("its end"));
    // The label is 200 units wide. One more allows for rounding.
    EXPECT_LE(label->PreferredWidth(), 201);

    const int visibleCount = label->Layout().CharacterCount();
    const Vector2 beforeEnd = ScreenPointOfCaret(visibleCount - 3);
    player.Press(beforeEnd);
    // Moves past the left edge of the label and stays there. Holding still for 180 frames, or
    // three seconds, must keep scrolling and extending the selection up to the start of the line.
    player.MoveTo(beforeEnd - Vector2{300, 0});
    RunFrames(180);
    EXPECT_THAT(label->GetText(), StartsWith("start of"));
    EXPECT_EQ(CopySelection() + "end", line);
}

TEST_F(InputFieldTest, SeveralLinesScrollByLinesAndKeepTheColumn) {
    field->SetLineType(InputLineType::MultiLineNewline);
    player.Type("aaa\r\naaa\n\naaa");
    player.PressKey(Key::Enter);
    // Only two lines fit into the label. After Enter, these are the last "aaa" and the empty line
    // with the caret.
    EXPECT_EQ(label->GetText(), "aaa\n");

    // Position 6 is column 2 of the second line, which starts at 4. Moving up must keep that
    // column, and scroll the first line into view.
    field->SetCaretPosition(6);
    player.PressKey(Key::Up);
    EXPECT_EQ(field->CaretPosition(), 2);
    EXPECT_EQ(label->GetText(), "aaa\naaa");
    player.PressKey(Key::Down, true);
    // The selection covers parts of two lines, so it is drawn as two rectangles of two triangles
    // each.
    EXPECT_EQ(field->GetComponentInChildren<InputCaret>()->Mesh().TriangleCount(), 4);
}

TEST_F(InputFieldTest, TheCaretBlinksAndGoesWithTheFocus) {
    const auto isShown = [&] { return field->GetComponentInChildren<InputCaret>()->Mesh().VertexCount() > 0; };
    EXPECT_TRUE(isShown());
    RunSeconds(0.7);
    EXPECT_FALSE(isShown());
    // Typing makes the caret visible at once, whatever the phase of its blinking.
    player.Type("a");
    EXPECT_TRUE(isShown());
    field->SetInteractable(false);
    // No frame has run since the field was disabled, so the caret must vanish immediately.
    EXPECT_FALSE(isShown());
    player.Tap(field->Node());
    EXPECT_FALSE(field->IsFocused());
}

} // namespace
} // namespace Engine
