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

/// The kind of text that a field is for. Each type except `Custom` sets the validation and whether the text is masked.
/// The types from `IntegerNumber` to `Pin` also limit the text to a single line.
NAMED_ENUM(InputContentType, Standard, Autocorrected, IntegerNumber, DecimalNumber, Alphanumeric, Name, EmailAddress,
           Password, Pin, Custom);

/// Whether the text has a single line or wraps. If it wraps, the enter key either submits the text or starts a new
/// line.
NAMED_ENUM(InputLineType, SingleLine, MultiLineSubmit, MultiLineNewline);

/// A field in which the player can type. If the text is too long for the label, the label shows the part around the
/// caret. Positions and the character limit count UTF-16 units, but the caret moves by whole graphemes.
class InputField : public Selectable, public IDragHandler {
public:
    const std::string& GetText() const { return text; }
    /// Sets the text, after cutting it to the character limit and validating it. The caret keeps its position if
    /// possible. In a field with a validation, the caret moves to the end.
    void SetText(std::string_view value);
    void SetTextWithoutNotify(std::string_view value);

    /// Returns the component that shows the text. If the data file doesn't name one, it is the first text beneath the
    /// field that isn't the placeholder.
    const Handle<Text>& Label() const { return label; }
    /// Returns the graphic that is shown while the field is empty.
    const Handle<Graphic>& Placeholder() const { return placeholder; }
    void SetPlaceholder(Handle<Graphic> value);

    /// Returns the maximum length of the text. If it is 0, only the limit for all texts applies, which is
    /// `Markup::maxLength`.
    int CharacterLimit() const { return characterLimit; }
    void SetCharacterLimit(int value) { characterLimit = std::max(value, 0); }
    void SetReadOnly(bool value) { readOnly = value; }

    InputContentType ContentType() const { return contentType; }
    void SetContentType(InputContentType value);
    // A content type sets some of the following properties. If one of these is changed afterwards, the content type
    // becomes `Custom`.
    InputLineType LineType() const { return lineType; }
    void SetLineType(InputLineType value);
    CharacterValidation Validation() const { return validation; }
    void SetValidation(CharacterValidation value);
    /// Whether the text is shown as asterisks. Such a text can't be copied.
    bool IsMasked() const { return masked; }
    void SetMasked(bool value);
    bool IsMultiLine() const { return lineType != InputLineType::SingleLine; }
    /// Sets a validator, which replaces the rule from `SetValidation`.
    void SetValidator(Ref<InputValidator> value) { validator = std::move(value); }

    /// Starts editing in the next late update, with the whole text selected.
    void ActivateInputField();
    void DeactivateInputField();
    bool IsFocused() const { return isFocused; }
    /// Whether the player ended the last edit with the back key. The field then returned to the text from before the
    /// edit.
    bool WasCanceled() const { return wasCanceled; }

    int CaretPosition() const { return editor.Caret(); }
    int SelectionAnchor() const { return editor.Anchor(); }
    void SetCaretPosition(int position) { SetSelection(position, position); }
    void SetSelection(int anchor, int caretPosition);
    void SelectAll() { SetSelection(0, editor.Length()); }

    /// Handles a key or a piece of typed text. The field calls this for everything that the player types while the
    /// field is focused and nothing is in front of it.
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
    /// Raised when the enter key submits the text, just before the edit ends.
    SceneEvent<std::string> onSubmit{this};
    SceneEvent<std::string> onEndEdit{this};

    char16_t asteriskChar = '*';
    /// The colour of the caret. If it is null, the caret has the colour of the label.
    std::optional<Color> caretColor;
    Color selectionColor = Color32{168, 206, 255, 192}.ToColor();
    float caretWidth = 2;
    /// How many times per second the caret blinks.
    static constexpr float caretBlinkRate = 0.85f;

protected:
    /// Returns the character to insert, or 0 to reject it. See `InputValidator::Validate`.
    virtual char32_t Validate(std::u16string_view units, int position, char32_t character);
    virtual bool HasValidation() const { return validator || validation != CharacterValidation::None; }

    /// Lays out the whole text, including the parts that the label has no room for. Requires a label.
    TextLayout LayOutWholeText() const;
    void UpdateLabel();
    virtual void OnLabelUpdated() {}

    /// This and the next function convert between positions in two texts: the one that the field gives to the label,
    /// and the one that the label shows. These texts differ if the label replaces characters, such as emoji. Subclasses
    /// with such a label must override both functions.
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

    /// Returns `offered` without characters that the field can't contain, such as line feeds if it has a single line.
    std::string WithoutForbiddenCharacters(std::string_view offered) const;
    std::u16string AcceptedPart(std::string_view offered, std::u16string textAround, int position);
    void Type(std::string_view typed);
    void Erase(TextDirection direction);
    void ProcessShortcut(Key key);
    void ProcessTab(TextDirection direction);
    void ProcessEnter();
    void MoveByLine(TextDirection direction, bool extends);
    void PublishEdit();

    std::optional<Vector2> PointInLabel(Vector2 screenPoint, const PointerEvent& event) const;
    int PositionAt(Vector2 point) const;
    void ExtendSelectionTowardDrag();

    std::u16string WholeShownText() const;
    int CaretInWholeText() const { return editor.Caret() + static_cast<int>(composition.size()); }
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
    /// The text that the keyboard is still composing. It is shown at the caret, but isn't in `editor` yet.
    std::u16string composition;
    std::string textBeforeEditing;
    bool wantsFocus = false;
    bool isFocused = false;
    bool wasCanceled = false;

    VisibleRange visibleRange;
    Vector2 labelSizeAtLastUpdate;
    Handle<InputCaret> caret;
    double blinkStart = 0;
    /// The pointer's position in the label's space, while the player is dragging.
    std::optional<Vector2> dragPoint;
    Deadline nextDragStep;
};

} // namespace Engine
