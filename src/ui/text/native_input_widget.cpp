/*
 * Connects an input field to the widget data and keeps its view clear of the keyboard. Text and
 * interactability pass straight through to the field, and `Setup` subscribes to its changes.
 * `OnKeyboardChange` tweens the transform that the view's transitions also use, either moving it
 * or raising its bottom edge.
 */
#include "ui/text/native_input_widget.h"

#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "ui/text/native_input_field.h"
#include "ui/views/view_controller.h"

namespace Nuvo {

void NativeInputWidget::Setup(const ListRef& arguments) {
    AbstractInputWidget::Setup(arguments);
    inputField->onValueChanged.Add({this, &NativeInputWidget::OnFieldChanged});
}

std::string NativeInputWidget::GetText() const {
    return inputField->GetText();
}

void NativeInputWidget::SetText(const std::string& text) {
    inputField->SetText(text);
}

void NativeInputWidget::SetInteractable(bool interactable) {
    inputField->SetInteractable(interactable);
}

void NativeInputWidget::OnKeyboardChange(bool showing, float height, float duration) {
    if (!inputField->animateWithKeyboard)
        return;
    RectTransform& target = inputField->parentViewController->TransitionTransform();
    // The resting position is stored at the first animated call and kept. Later targets are
    // counted from it, not from where the view is now, so repeated events don't add up. From a
    // resting y of 20, heights of 300 and then 350 lead to 320 and 370, and closing leads back to
    // 20.
    if (!originalOffsetMin) {
        originalOffsetMin = target.OffsetMin();
        originalLocalPosition = target.Node().LocalPosition().XY();
    }

    const float keyboardOffset = showing ? height : 0;
    if (animateWithKeyboardStyle == TransformAnimationStyle::Translate) {
        Tweens::MoveLocalY(target.Node(), originalLocalPosition->y + keyboardOffset, duration)
            .WithEase(Ease::InOutCubic);
    } else if (animateWithKeyboardStyle == TransformAnimationStyle::Shrink) {
        const Vector2 bottomLeft{target.OffsetMin().x, originalOffsetMin->y + keyboardOffset};
        Tweens::Property(target, &RectTransform::OffsetMin, &RectTransform::SetOffsetMin, bottomLeft, duration)
            .WithEase(Ease::InOutCubic);
    }
}

void NativeInputWidget::Describe(Fields<NativeInputWidget>& fields) {
    fields.Inherit<AbstractInputWidget>()
        .Add("field", &NativeInputWidget::inputField)
        .Add("animateWithKeyboardStyle", &NativeInputWidget::animateWithKeyboardStyle);
}

void NativeInputWidget::Wire(NativeInputWidget& widget) {
    widget.FindUnlessSet(widget.inputField);
}

} // namespace Nuvo
