/*
 * Checks emoji from the parser up to a field typed into in a real window. The parser swaps an
 * emoji for one placeholder character and keeps index maps between raw text and displayed text;
 * the label lays pictures over the placeholders; the field uses the maps so that caret, selection,
 * limit and deletion treat an emoji as one character. Raw positions count UTF-16 units, display
 * positions count what the reader sees.
 */
#include "engine/canvas/image.h"
#include "engine/data/type_registry.h"
#include "engine/render/picture_file.h"
#include "engine/text/input_caret.h"
#include "engine/window/window.h"
#include "runtime/unicode.h"
#include "tests/engine/canvas_fixture.h"
#include "tests/engine/input_driver.h"
#include "tests/engine/virtual_display.h"
#include "ui/text/emoji_input_field.h"
#include "ui/text/emoji_text.h"
#include "ui/ui_registration.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::SizeIs;

// The flag is a pair of regional indicators, 4 UTF-16 units. The family is three people held
// together by two joiners, 2 + 1 + 2 + 1 + 2 = 8 units. The smile is a single surrogate pair.
const std::string flag = "\U0001F1F3\U0001F1F4";
const std::string family = "\U0001F468\u200D\U0001F469\u200D\U0001F467";
const std::string smile = "\U0001F600";

TEST(EmojiUtilityTest, NamesEachKindOfEmojiAndLeavesTheRestAlone) {
    const std::pair<std::string, std::string> names[] = {
        {smile, "1f600"},
        {flag, "1f1f3-1f1f4"},
        {family, "1f468-200d-1f469-200d-1f467"},
        {"\U0001F44D\U0001F3FD", "1f44d-1f3fd"},
        {"1\uFE0F\u20E3", "31-20e3"},
        {"1\u20E3", "31-20e3"},
        {"\u2764", "2764"},
        {"\u00A9\uFE0F", "a9"},
        {"\u2764\uFE0F\u200D\U0001F525", "2764-fe0f-200d-1f525"},
    };
    for (const auto& [emoji, name] : names)
        EXPECT_EQ(EmojiUtility::ParseForRichText("hi" + emoji + "!"), "hi<sprite name=\"" + name + "\">!");
    for (const char* plain :
         {"", "#1 \u00A9", "\uFE0F", "\u200D", "\u2764\uFE0E", "\U0001F600\u200D\U0001F600", "\U00010400"}) {
        EXPECT_EQ(EmojiUtility::ParseForRichText(plain), plain);
        EXPECT_EQ(EmojiUtility::ParseForStandardText(plain).text, plain);
    }
}

TEST(EmojiUtilityTest, MapsRawUnitsAndDisplayCharactersToEachOther) {
    const DisplayText parsed = EmojiUtility::ParseForStandardText("A\u2764\uFE0FB");
    // U+3164 is the placeholder that holds the emoji's place in the displayed text.
    EXPECT_EQ(parsed.text, "A\u3164B");
    EXPECT_THAT(parsed.emojis, ElementsAre(EmojiStruct{1, "2764"}));
    // The raw units are A, the heart, its selector and B. Heart and selector both map to display
    // character 1, and B maps to 2. The way back leads to the first raw unit of a character, so B
    // is found at 3.
    EXPECT_THAT(parsed.rawToDisplayIndexes, ElementsAre(0, 1, 1, 2));
    EXPECT_THAT(parsed.displayToRawIndexes, ElementsAre(0, 1, 3));
}

class EmojiFieldTest : public CanvasTest {
protected:
    void ShowField() {
        RegisterUiTypes(TypeRegistry::Instance());
        Show(
            R"(<Node><Canvas/><Node name="Field"><RectTransform size="600 90"/><Component of="Image"/><EmojiInputField/>
                  <Node name="Label"><RectTransform size="560 70"/><EmojiText fontSize="48" color="#222"/></Node>
                </Node></Node>)");
        field = &Get<EmojiInputField>("Field");
        label = field->TextComponent();
        // The tap gives the field the focus, without which typed text would not reach it.
        input.Tap(field->Node());
    }

    std::vector<Handle<Image>> Pictures() const { return label->Node().GetComponentsInChildren<Image>(); }

    void Paste(std::string text) {
        Input::SetClipboard(std::move(text));
        input.PressKey(Key::V, false, true);
    }

    InputDriver input{[this] { RunFrames(); }};
    Handle<EmojiInputField> field;
    Handle<EmojiText> label;
};

TEST_F(EmojiFieldTest, PicturesCoverTheirPlaceholdersAndAreReused) {
    ShowField();
    input.Type("a  " + family + "b" + smile);
    ASSERT_THAT(Pictures(), SizeIs(2));
    // Keeps hold of the first picture to show later that the same object is given a new sprite,
    // hidden and brought back, and not replaced.
    const Handle<Image> first = Pictures()[0];
    const Ref<Sprite> familyPicture = first->GetSprite();
    // The letter and two spaces come before the family, so its placeholder is display character 3.
    EXPECT_THAT(first->Node().LocalPosition().XY(), IsNear(label->Layout().CharacterBox(3).Center()));

    field->SetText("a  " + flag + "b" + smile);
    RunFrames();
    EXPECT_NE(first->GetSprite(), familyPicture);
    field->SetText(smile);
    RunFrames();
    EXPECT_THAT(Pictures(), ElementsAre(first));
    label->SetEnabled(false);
    EXPECT_THAT(Pictures(), SizeIs(0));
    label->SetEnabled(true);
    RunFrames();
    EXPECT_THAT(Pictures(), ElementsAre(first));
}

TEST_F(EmojiFieldTest, TapsTheCaretAndTheSelectionTakeAnEmojiAsOneCharacter) {
    ShowField();
    input.Type(family + "abcd");
    const Vector2 afterA = label->Layout().CaretBox(2).Center();
    input.Tap(label->Node().TransformPoint(Vector3::FromXY(afterA)).XY());
    EXPECT_EQ(field->DisplayCaretPosition(), 2);
    // The caret stands after the family and the a: display position 2, raw position 8 + 1 = 9.
    EXPECT_EQ(field->CaretPosition(), 9);
    EXPECT_NEAR(field->GetComponentInChildren<InputCaret>()->Boxes().at(0).x, afterA.x, 0.01f);

    field->MoveTextStart(false);
    input.PressKey(Key::Right, true);
    EXPECT_EQ(field->SelectionFocusPosition(), 1);
    input.PressKey(Key::C, false, true);
    EXPECT_EQ(Input::Clipboard(), family);
}

TEST_F(EmojiFieldTest, TheLimitTakesAPairWholeOrNotAtAll) {
    ShowField();
    field->SetCharacterLimit(4);
    // Three letters and a pair make 5 units against a limit of 4. Taking half the pair would leave
    // a broken character, so the smile is dropped as a whole, typed or pasted.
    input.Type("abc" + smile);
    Paste(smile);
    EXPECT_EQ(field->GetText(), "abc");
    field->onValidateInput = [](std::u16string_view, int, char32_t character) {
        return character == 'a' ? U'x' : character;
    };
    field->SetText("abc" + smile);
    EXPECT_EQ(field->GetText(), "xbc");
}

TEST_F(EmojiFieldTest, SettingTheTextKeepsTheCaretAndLimitsWhatIsGiven) {
    ShowField();
    input.Type(smile + "abcdef");
    field->SetDisplayCaretPosition(3);
    field->SetText(smile + "ABCDEF");
    EXPECT_EQ(field->DisplayCaretPosition(), 3);
    // The new text has one display character, so the caret is pulled back from 3 to 1.
    field->SetText(smile);
    EXPECT_EQ(field->DisplayCaretPosition(), 1);

    field->SetCharacterLimit(4);
    field->SetContentType(InputContentType::IntegerNumber);
    // The limit is applied to what is given, before the letters are filtered out: "a1b2c3" is cut
    // to "a1b2" and leaves "12". The other order would give "123".
    field->SetText("a1b2c3");
    EXPECT_EQ(field->GetText(), "12");
    EXPECT_EQ(field->DisplayCaretPosition(), 2);
}

TEST_F(EmojiFieldTest, BrokenLoneAndHugePastesAreRepairedOrCut) {
    ShowField();
    // A joiner with nothing to join, then a four-byte sequence broken off by a byte that cannot
    // continue it. The smile behind them must still be recognised.
    Paste("\u200D\xF0\x9F\xFF" + smile);
    EXPECT_TRUE(IsValidUtf8(field->GetText()));
    EXPECT_THAT(Pictures(), SizeIs(1));

    std::string megabyte;
    while (megabyte.size() < 1'000'000)
        megabyte += family;
    Paste(megabyte);
    EXPECT_TRUE(IsValidUtf8(field->GetText()));
    // The cut may fall one unit short so as not to split a pair, hence the tolerance of 1.
    EXPECT_NEAR(Utf16Length(field->GetText()), Markup::maxLength - 1, 1);
    // At font size 48 the 560 wide label has room for about 11 characters of that width, so
    // pictures are made for what can be seen and not for the whole text.
    EXPECT_LT(Pictures().size(), 12u);
}

TEST_F(EmojiFieldTest, InARealWindowTypedAndPastedEmojiAreOneStepAndOneBackspaceEach) {
    const VirtualDisplay display({900, 1500});
    // The keyboard needs a key for each of these code points before xdotool can press it. The
    // display also has to exist before the window that opens on it.
    display.AddKeys(U"\U0001F1F3\U0001F1F4\U0001F468\U0001F469\U0001F467\u200D");
    Window window("Emoji");
    ShowField();
    const auto press = [&](const std::string& keys, const std::string& text, int caret) {
        ASSERT_EQ(std::system(("xdotool key " + keys).c_str()), 0);
        // Key events arrive through the display server some time after xdotool returns, so the
        // window is polled until both text and caret are as expected.
        EXPECT_TRUE(RunUntil([&] {
            window.HandleEvents();
            window.Present();
            return field->GetText() == text && field->DisplayCaretPosition() == caret;
        })) << keys
            << " left '" << field->GetText() << "' at " << field->DisplayCaretPosition();
    };
    window.Present();
    display.Act("Emoji", "windowfocus --sync %1");

    const std::string typed = "a" + flag + family;
    // Eight code points are typed one by one and end up as three display characters. Selecting the
    // last two and copying them takes the flag and the family whole.
    press("a U1F1F3 U1F1F4 U1F468 U200D U1F469 U200D U1F467", typed, 3);
    press("Left", typed, 2);
    press("Left", typed, 1);
    press("shift+Right shift+Right ctrl+c", typed, 3);
    // The caret goes from 3 to 4 with the b, then to 6 with the two pasted emoji.
    press("End b ctrl+v", typed + "b" + flag + family, 6);
    EXPECT_THAT(Pictures(), SizeIs(4));

    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "screenshots";
    std::filesystem::create_directories(folder);
    PictureFile::SavePng(window.Capture(), folder / "emoji_field.png");

    press("BackSpace", typed + "b" + flag, 5);
    press("BackSpace", typed + "b", 4);
    // Left moves the caret from behind the b to behind the family, which the backspace then
    // removes in one step.
    press("Left BackSpace", "a" + flag + "b", 2);
    press("BackSpace", "ab", 1);
}

} // namespace
} // namespace Nuvo
