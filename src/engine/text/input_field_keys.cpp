/*
 * Turns keystrokes into edits of an input field. `ProcessKeystroke` passes each key to a method
 * that changes `editor`, selects another field or ends the edit, and then updates the label. Typed
 * and pasted text, tabs and line feeds all go through `Type`, which inserts only what the filter
 * and the validation accept. `Type` and `Erase` finish with `PublishEdit`, which brings `text` in
 * line with the editor and tells the listeners.
 */
#include "engine/canvas/canvas.h"
#include "engine/text/input_field.h"
#include "engine/text/text_layout.h"
#include "runtime/text.h"
#include "runtime/unicode.h"

namespace Engine {
namespace {

bool IsAllowed(char32_t character, bool isMultiLine) {
    if (character == '\n' || character == '\t')
        return isMultiLine;
    return character >= ' ' && character != 0x7F;
}

} // namespace

std::string InputField::WithoutForbiddenCharacters(std::string_view offered) const {
    // A field can't contain more bytes than this.
    const std::string_view displayable = offered.substr(0, Markup::maxSourceBytes);
    // Pairs are replaced first. Otherwise, "\r\n" would become two line feeds instead of one.
    const std::string source = ReplaceAll(ReplaceAll(displayable, "\r\n", "\n"), "\r", "\n");
    std::string allowed;
    for (size_t next = 0; next < source.size();) {
        if (const char32_t character = ReadAndAdvance(source, next); IsAllowed(character, IsMultiLine()))
            AppendUtf8(allowed, character);
    }
    return allowed;
}

void InputField::ProcessKeystroke(const Keystroke& keystroke) {
    using enum TextDirection;
    const bool byWord = keystroke.control;
    const bool extends = keystroke.shift;
    switch (keystroke.key) {
    case Key::None: Type(keystroke.text); break;
    case Key::Tab: ProcessTab(keystroke.shift ? Backward : Forward); break;
    case Key::Enter: ProcessEnter(); break;
    case Key::Backspace: Erase(Backward); break;
    case Key::Delete: Erase(Forward); break;
    case Key::Left: editor.Step(Backward, byWord, extends); break;
    case Key::Right: editor.Step(Forward, byWord, extends); break;
    case Key::Up: MoveByLine(Backward, extends); break;
    case Key::Down: MoveByLine(Forward, extends); break;
    case Key::Home: editor.MoveTo(0, extends); break;
    case Key::End: editor.MoveTo(editor.Length(), extends); break;
    case Key::Escape:
        // `EndEditing` reads this flag to decide whether to restore the earlier text, so it must
        // be set first.
        wasCanceled = true;
        EndEditing();
        break;
    default:
        if (keystroke.control && !keystroke.shift)
            ProcessShortcut(keystroke.key);
    }
    UpdateLabel();
}

void InputField::ProcessShortcut(Key key) {
    if (key == Key::A)
        SelectAll();
    if (key == Key::V)
        Type(Input::Clipboard());
    if ((key == Key::C || key == Key::X) && editor.HasSelection()) {
        // The clipboard is set before `Erase` removes the selection. In a read-only field, `Erase`
        // returns at once, so cutting only copies.
        Input::SetClipboard(masked ? std::string() : FromUtf16(editor.Selection()));
        if (key == Key::X)
            Erase(TextDirection::Backward);
    }
}

/// Types a tab character if the field has several lines. Otherwise, selects the next or the previous field of the
/// canvas. The first field follows the last one.
void InputField::ProcessTab(TextDirection direction) {
    if (IsMultiLine())
        return Type("\t");
    std::vector<Handle<InputField>> fields = GetCanvas()->Node().GetComponentsInChildren<InputField>(Inactive::Include);
    // This field stays in the list even if it isn't usable, so that the search below finds it.
    // With the fields A, B and C, Tab in C selects A. Going backward, the list is C, B, A, so A
    // leads to C.
    std::erase_if(fields, [this](const Handle<InputField>& field) { return field != this && !field->IsUsable(); });
    if (direction == TextDirection::Backward)
        std::ranges::reverse(fields);
    const auto next = std::ranges::find(fields, this, &Handle<InputField>::Get) + 1;
    (next == fields.end() ? fields.front() : *next)->Select();
}

void InputField::ProcessEnter() {
    if (lineType == InputLineType::MultiLineNewline) {
        Type("\n");
        return;
    }
    onSubmit.Invoke(text);
    EndEditing();
}

char32_t InputField::Validate(std::u16string_view units, int position, char32_t character) {
    return validator ? validator->Validate(units, position, character)
                     : ValidateCharacter(validation, units, position, character);
}

/// Returns what can be inserted at `position` into `textAround`: the characters of `offered` that the validation
/// accepts, as far as the length limit allows. The validation may replace characters, for example by capital letters.
std::u16string InputField::AcceptedPart(std::string_view offered, std::u16string textAround, int position) {
    // `Markup::maxLength` is the limit for all texts.
    const size_t limit = characterLimit > 0 ? std::min(characterLimit, Markup::maxLength) : Markup::maxLength;
    // Each character is validated against the text that already contains the accepted ones before
    // it. Example: the limit is 5, and "xyz" is offered at position 1 of "abc". If the validation
    // accepts all three, x and y give "axybc", z would make 6 units, and the result is "xy".
    int insertionEnd = position;
    for (size_t next = 0; next < offered.size();) {
        const char32_t accepted = Validate(textAround, insertionEnd, ReadAndAdvance(offered, next));
        if (!accepted)
            continue;
        std::string bytes;
        AppendUtf8(bytes, accepted);
        const std::u16string units = ToUtf16(bytes);
        // A character of two UTF-16 units is inserted whole or not at all. Rejected characters are
        // skipped, but the first one that doesn't fit ends the loop.
        if (textAround.size() + units.size() > limit)
            break;
        textAround.insert(insertionEnd, units);
        insertionEnd += static_cast<int>(units.size());
    }
    return textAround.substr(position, insertionEnd - position);
}

void InputField::Type(std::string_view typed) {
    if (readOnly)
        return;
    std::u16string textAround = editor.Units();
    // The selection is removed from a copy, so that the characters about to be replaced neither
    // count toward the limit nor affect the validation. If nothing is accepted, the editor keeps
    // its text and selection.
    textAround.erase(editor.SelectionStart(), editor.SelectionEnd() - editor.SelectionStart());
    const std::u16string accepted =
        AcceptedPart(WithoutForbiddenCharacters(typed), std::move(textAround), editor.SelectionStart());
    if (accepted.empty())
        return;
    editor.ReplaceSelection(accepted);
    PublishEdit();
}

void InputField::Erase(TextDirection direction) {
    if (readOnly)
        return;
    editor.Erase(direction);
    PublishEdit();
}

void InputField::PublishEdit() {
    // `text` changes before the event, so listeners that call `GetText` see the new value. If an
    // edit leaves the text as it was, no event is raised.
    const std::string before = std::exchange(text, FromUtf16(editor.Units()));
    if (text != before)
        onValueChanged.Invoke(text);
}

void InputField::MoveByLine(TextDirection direction, bool extends) {
    if (!label)
        return;
    // Moves the caret to the start or the end of the selection first.
    if (editor.HasSelection() && !extends)
        editor.Step(direction, /*byWord=*/false, /*extends=*/false);
    const TextLayout layout = LayOutWholeText();
    const int newLine = layout.LineOfCaret(editor.Caret()) + (direction == TextDirection::Forward ? 1 : -1);
    if (newLine < 0) {
        editor.MoveTo(0, extends);
    } else if (newLine >= std::ssize(layout.Lines())) {
        editor.MoveTo(editor.Length(), extends);
    } else {
        // Keeps the caret in its column, as far as the new line allows.
        const float caretX = layout.CaretBox(editor.Caret()).x;
        editor.MoveTo(layout.CaretNearest({caretX, layout.Lines()[newLine].baseline}), extends);
    }
}

} // namespace Engine
