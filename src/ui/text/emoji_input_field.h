#pragma once

#include "engine/layout/layout_interfaces.h"
#include "engine/text/input_field.h"
#include "ui/text/emoji_utility.h"

namespace Nuvo {

class EmojiText;

/// An input field that can show emoji as pictures. The functions of this class use positions in the `DisplayText`, and
/// the inherited functions use positions in the raw text.
class EmojiInputField final : public InputField, public ILayoutElement {
public:
    EmojiInputField();

    /// Returns null if the label is an ordinary `Text`.
    Handle<EmojiText> TextComponent() const;
    DisplayText Display() const { return EmojiUtility::ParseForStandardText(GetText()); }
    /// The text that an input method is still composing, with placeholders for the emoji.
    std::string CompositionString() const;

    /// The position of the caret. While an input method is composing text, the caret stands after this text.
    int DisplayCaretPosition() const;
    void SetDisplayCaretPosition(int position) { SetCaretPosition(Display().ToRaw(position)); }
    int SelectionAnchorPosition() const { return Display().FromRaw(SelectionAnchor()); }
    int SelectionFocusPosition() const { return Display().FromRaw(CaretPosition()); }
    /// This and the next function do nothing while an input method is composing text.
    void SetSelectionAnchorPosition(int position);
    void SetSelectionFocusPosition(int position);

    /// This and the next function move the caret. If `shift` is true, they extend the selection.
    void MoveTextStart(bool shift) { ProcessKeystroke({Key::Home, shift}); }
    void MoveTextEnd(bool shift) { ProcessKeystroke({Key::End, shift}); }
    void ForceLabelUpdate() { UpdateLabel(); }

    /// Requests enough space for the whole text, even if the label shows only a part of it.
    LayoutSizes Measure(int axis) override;
    int LayoutPriority() const override { return 1; }

    /// Replaces the usual validation if it is set. Returns the character to insert, or 0 to reject it.
    Callback<char32_t(std::u16string_view text, int position, char32_t character)> onValidateInput;

protected:
    char32_t Validate(std::u16string_view units, int position, char32_t character) override;
    bool HasValidation() const override { return onValidateInput || InputField::HasValidation(); }
    int ToLabelIndex(int offset) const override;
    int FromLabelIndex(int index) const override;
    void OnLabelUpdated() override { SetLayoutDirty(); }
    void ShowState(SelectionState state, bool instant) override;
};

} // namespace Nuvo
