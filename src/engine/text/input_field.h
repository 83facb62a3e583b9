#pragma once

#include "engine/controls/selectable.h"
#include "engine/frame/deadline.h"
#include "engine/scene/scene_event.h"
#include "engine/text/input_validation.h"
#include "engine/text/text_editor.h"
#include "engine/text/visible_range.h"

namespace Engine {

class Graphic;
class InputCaret;
class Text;

/// Any but `Custom` sets the validation and the masking, and any after `Autocorrected` a single line.
NAMED_ENUM(InputContentType, Standard, Autocorrected, IntegerNumber, DecimalNumber, Alphanumeric, Name, EmailAddress,
           Password, Pin, Custom);

/// Whether the text wraps, and if so whether the enter key submits it or starts a new line.
NAMED_ENUM(InputLineType, SingleLine, MultiLineSubmit, MultiLineNewline);

/// A box to type in. Its label shows, as plain text, the part around the caret that it has room for.
/// Positions and the limit count UTF-16 units; the caret moves and erases by whole graphemes.
class InputField : public Selectable, public IDragHandler {
public:
    const std::string& GetText() const { return text; }
    /// Validates what the limit leaves of it. The caret stays where it can, or goes to the end of a validated text.
    void SetText(std::string_view value);
    void SetTextWithoutNotify(std::string_view value);

    /// The first text beneath it that is not the placeholder, unless data names another.
    const Handle<Text>& Label() const { return label; }
    /// Shown while the field is empty.
    const Handle<Graphic>& Placeholder() const { return placeholder; }
    void SetPlaceholder(Handle<Graphic> value);

    /// With 0 it takes as much as a label can show.
    int CharacterLimit() const { return characterLimit; }
    void SetCharacterLimit(int value) { characterLimit = std::max(value, 0); }
    void SetReadOnly(bool value) { readOnly = value; }

    InputContentType ContentType() const { return contentType; }
    void SetContentType(InputContentType value);
    // Setting one of the next three against the content type makes that `Custom`.
    InputLineType LineType() const { return lineType; }
    void SetLineType(InputLineType value);
    CharacterValidation Validation() const { return validation; }
    void SetValidation(CharacterValidation value);
    /// A masked text is shown as asterisks and cannot be copied.
    bool IsMasked() const { return masked; }
    void SetMasked(bool value);
    bool IsMultiLine() const { return lineType != InputLineType::SingleLine; }
    /// Takes the place of the validation.
    void SetValidator(Ref<InputValidator> value) { validator = std::move(value); }

    /// Editing begins in the next late update, with everything selected.
    void ActivateInputField();
    void DeactivateInputField();
    bool IsFocused() const { return isFocused; }
    /// Whether the back key ended the last edit, which brought back the text from before it.
    bool WasCanceled() const { return wasCanceled; }

    int CaretPosition() const { return editor.Focus(); }
    int SelectionAnchor() const { return editor.Anchor(); }
    void SetCaretPosition(int position) { SetSelection(position, position); }
    void SetSelection(int anchor, int focus);
    void SelectAll() { SetSelection(0, editor.Length()); }

    /// Acts on one key or piece of typed text. It hears the player's own while it is focused.
    void ProcessKeystroke(const Keystroke& keystroke);

    void OnPointerDown(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnSubmit() override;
    bool OnCancel() override;

    static void Describe(Fields<InputField>& fields);

    SceneEvent<std::string> onValueChanged{this};
    /// The enter key, just before the edit ends.
    SceneEvent<std::string> onSubmit{this};
    SceneEvent<std::string> onEndEdit{this};

    char16_t asteriskChar = '*';
    /// Without one, the label's.
    std::optional<Color> caretColor;
    Color selectionColor = Color32{168, 206, 255, 192}.ToColor();
    float caretWidth = 2;
    /// Blinks a second.
    static constexpr float caretBlinkRate = 0.85f;

protected:
    /// As `InputValidator::Validate`.
    virtual char32_t Validate(std::u16string_view units, int position, char32_t character);
    virtual bool Validates() const { return validator || validation != CharacterValidation::None; }

    /// All that there is to show, in the label's rectangle. It needs a label.
    TextLayout LayOutWholeText() const;
    void UpdateLabel();
    virtual void OnLabelUpdated() {}

    /// For a label that lays out other characters than it was given: between an offset into its
    /// part of the text and an index of its layout.
    virtual int ToLabelIndex(int offset) const { return offset; }
    virtual int FromLabelIndex(int index) const { return index; }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnRectChanged() override { UpdateLabel(); }
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    void BeginEditing();
    void EndEditing();

    /// Without the characters that no such field can hold.
    std::string Holdable(std::string_view offered) const;
    /// What the field takes of a text that is offered for `position` in `rest`.
    std::u16string Accept(std::string_view offered, std::u16string rest, int position);
    void Type(std::string_view typed);
    void Erase(TextDirection direction);
    void ProcessShortcut(Key key);
    void ProcessTab(TextDirection direction);
    void ProcessEnter();
    void MoveByLine(TextDirection direction, bool extends);
    void PublishEdit();

    std::optional<Vector2> PointInLabel(Vector2 screenPoint, const PointerEvent& event) const;
    int PositionAt(Vector2 point) const;
    void ScrollTowardDrag();

    std::u16string ShownUnits() const;
    int ShownCaret() const { return editor.Focus() + static_cast<int>(composition.size()); }
    void UpdateCaret();

    std::string text;
    Handle<Text> label;
    Handle<Graphic> placeholder;
    int characterLimit = 0;
    bool readOnly = false;
    InputContentType contentType = InputContentType::Standard;
    InputLineType lineType = InputLineType::SingleLine;
    CharacterValidation validation = CharacterValidation::None;
    bool masked = false;
    Ref<InputValidator> validator;

    TextEditor editor;
    std::u16string composition;
    std::string textBeforeEditing;
    bool wantsFocus = false;
    bool isFocused = false;
    bool wasCanceled = false;

    VisibleRange visible;
    Vector2 fittedLabelSize;
    Handle<InputCaret> caret;
    double blinkStart = 0;
    /// In the label's space.
    std::optional<Vector2> dragPoint;
    Deadline nextDragStep;
};

} // namespace Engine
