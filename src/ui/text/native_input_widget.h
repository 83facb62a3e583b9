#pragma once

#include "ui/widgets/input/abstract_input_widget.h"

namespace Nuvo {

class NativeInputField;

/// How a view makes room for the keyboard. Either its bottom edge moves up, or the whole view does.
NAMED_ENUM(TransformAnimationStyle, Shrink, Translate);

/// Connects a `NativeInputField` to the widget data.
class NativeInputWidget final : public AbstractInputWidget {
public:
    void Setup(const ListRef& arguments = {}) override;
    std::string GetText() const override;
    void SetText(const std::string& text) override;
    void SetInteractable(bool interactable) override;

    /// Moves the view when the keyboard opens or closes, if the field's `animateWithKeyboard` is set. The XML must
    /// connect this function to the event `onKeyboardChange` of the field.
    void OnKeyboardChange(bool showing, float height, float duration);

    static void Describe(Fields<NativeInputWidget>& fields);
    static void Wire(NativeInputWidget& widget);

    Handle<NativeInputField> inputField;
    TransformAnimationStyle animateWithKeyboardStyle = TransformAnimationStyle::Shrink;

private:
    std::optional<Vector2> originalOffsetMin;
    std::optional<Vector2> originalLocalPosition;
};

} // namespace Nuvo
