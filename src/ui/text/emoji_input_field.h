#pragma once

#include "engine/layout/layout_interfaces.h"
#include "engine/text/input_field.h"
#include "ui/text/emoji_utility.h"

namespace Nuvo {

class EmojiText;

/// An input field whose label is an `EmojiText`. Its text, limit and events are in raw units, as
/// in any field; the positions declared here count display characters, in which an emoji is one.
class EmojiInputField final : public InputField, public ILayoutElement {
public:
    EmojiInputField();

    /// Null when the label is a plain one.
    Handle<EmojiText> TextComponent() const;
    DisplayText Display() const { return EmojiUtility::ParseForStandardText(GetText()); }
    /// The display form of what an input method is still composing.
    std::string CompositionString() const;

    /// After the composition.
    int DisplayCaretPosition() const;
    void SetDisplayCaretPosition(int position) { SetCaretPosition(Display().ToRaw(position)); }
    int SelectionAnchorPosition() const { return Display().FromRaw(SelectionAnchor()); }
    int SelectionFocusPosition() const { return Display().FromRaw(CaretPosition()); }
    /// These two do nothing during a composition.
    void SetSelectionAnchorPosition(int position);
    void SetSelectionFocusPosition(int position);

    /// With `shift` they extend the selection.
    void MoveTextStart(bool shift) { ProcessKeystroke({Key::Home, shift}); }
    void MoveTextEnd(bool shift) { ProcessKeystroke({Key::End, shift}); }
    void ForceLabelUpdate() { UpdateLabel(); }

    /// It asks for room for the whole text, not only for the part that the label shows.
    LayoutSizes Measure(int axis) override;
    int LayoutPriority() const override { return 1; }

    /// Takes the place of the validation; answers as an `InputValidator` does.
    Callback<char32_t(std::u16string_view text, int position, char32_t character)> onValidateInput;

protected:
    char32_t Validate(std::u16string_view units, int position, char32_t character) override;
    bool Validates() const override { return onValidateInput || InputField::Validates(); }
    int ToLabelIndex(int offset) const override;
    int FromLabelIndex(int index) const override;
    void OnLabelUpdated() override { SetLayoutDirty(); }
    void ShowState(SelectionState state, bool instant) override;
};

} // namespace Nuvo
