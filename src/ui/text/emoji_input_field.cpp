#include "ui/text/emoji_input_field.h"

#include "runtime/unicode.h"
#include "ui/text/emoji_text.h"

namespace Nuvo {

EmojiInputField::EmojiInputField() {
    caretWidth = 1;
}

Handle<EmojiText> EmojiInputField::TextComponent() const {
    return dynamic_cast<EmojiText*>(Label().Get());
}

std::string EmojiInputField::CompositionString() const {
    return IsFocused() ? EmojiUtility::ParseForStandardText(Input::Composition()).text : std::string();
}

int EmojiInputField::DisplayCaretPosition() const {
    return SelectionFocusPosition() + Utf16Length(CompositionString());
}

void EmojiInputField::SetSelectionAnchorPosition(int position) {
    if (CompositionString().empty())
        SetSelection(Display().ToRaw(position), CaretPosition());
}

void EmojiInputField::SetSelectionFocusPosition(int position) {
    if (CompositionString().empty())
        SetSelection(SelectionAnchor(), Display().ToRaw(position));
}

LayoutSizes EmojiInputField::Measure(int axis) {
    if (!Label())
        return {.min = 0, .preferred = 0};
    // The layout only provides the text and its settings. The width is measured without wrapping, and the height with
    // the label's own settings.
    const TextLayout layout = LayOutWholeText();
    const ShapedText& text = layout.Shaped();
    const float size = axis == 0 ? Label()->PreferredWidthOf(text) : TextLayout::Measure(text, layout.Settings()).y;
    return {.min = 0, .preferred = size};
}

char32_t EmojiInputField::Validate(std::u16string_view units, int position, char32_t character) {
    return onValidateInput ? onValidateInput(units, position, character)
                           : InputField::Validate(units, position, character);
}

int EmojiInputField::ToLabelIndex(int offset) const {
    const Handle<EmojiText> label = TextComponent();
    return label ? label->Display().FromRaw(offset) : offset;
}

int EmojiInputField::FromLabelIndex(int index) const {
    const Handle<EmojiText> label = TextComponent();
    return label ? label->Display().ToRaw(index) : index;
}

void EmojiInputField::ShowState(SelectionState state, bool instant) {
    InputField::ShowState(state == SelectionState::Selected ? SelectionState::Highlighted : state, instant);
}

} // namespace Nuvo
