#pragma once

#include "ui/widgets/input/abstract_input_widget.h"

namespace Nuvo {

class NativeInputField;

/// How a view makes room for the keyboard: by raising its bottom edge, or by moving up as a whole.
NAMED_ENUM(TransformAnimationStyle, Shrink, Translate);

/// Joins a `NativeInputField` to the data.
class NativeInputWidget final : public AbstractInputWidget {
public:
    void Setup(const ValueList& arguments = {}) override;
    std::string GetText() const override;
    void SetText(const std::string& text) override;
    void SetInteractable(bool interactable) override;

    /// For data to bind to the field's event of that name.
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
