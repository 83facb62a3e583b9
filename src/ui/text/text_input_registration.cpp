/*
 * Adds the text components to the registry, along with what some of them need beyond their type: a
 * `Wire` function, or methods registered under a name.
 */
#include "ui/text/text_input_registration.h"

#include "engine/data/type_registry.h"
#include "ui/text/emoji_input_field.h"
#include "ui/text/emoji_text.h"
#include "ui/text/localized_text.h"
#include "ui/text/native_button.h"
#include "ui/text/native_edit_controller.h"
#include "ui/text/native_input_field.h"
#include "ui/text/native_input_widget.h"

namespace Nuvo {

void RegisterTextInputTypes(TypeRegistry& registry) {
    registry.Add<EmojiText>().Add<EmojiInputField>().Add<NativeEditController>().Add<NativeButton>();
    registry.Add<LocalizedText>().Wire(&LocalizedText::Wire);
    registry.Add<NativeInputField>()
        .Method("Select", &NativeInputField::Select)
        .Method("ActivateInputField", &NativeInputField::ActivateInputField)
        .Method("DeactivateInputField", &NativeInputField::DeactivateInputField);
    // `Setup` subscribes only to `onValueChanged`. The keyboard event reaches the widget through
    // the XML, which is why `OnKeyboardChange` is registered by name.
    registry.Add<NativeInputWidget>()
        .Wire(&NativeInputWidget::Wire)
        .Method("OnKeyboardChange", &NativeInputWidget::OnKeyboardChange);
}

} // namespace Nuvo
