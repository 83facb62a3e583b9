#include "ui/text/native_button.h"

#include "engine/controls/button.h"
#include "runtime/fields.h"

namespace Nuvo {

bool NativeButton::Interactable() const {
    return GetButton().Interactable();
}

void NativeButton::SetInteractable(bool value) {
    interactable = value;
    GetButton().SetInteractable(value);
    UpdateNativeInteractability();
}

void NativeButton::OnNativeEditUpdate(const DictionaryRef& message) {
    if (message.Get("instruction") == "Button_Click")
        GetButton().onClick.Invoke();
}

void NativeButton::CreateNative() {
    nativeRect = &GetButton().GetRectTransform();
    interactable = Interactable();
    SendCreation({{"instruction", "Button_Create"}});
}

void NativeButton::OnDestroy() {
    SendPluginMessage({{"instruction", "Button_Remove"}});
    AbstractNativeComponent::OnDestroy();
}

Button& NativeButton::GetButton() const {
    return button ? *button : *GetComponent<Button>();
}

void NativeButton::Describe(Fields<NativeButton>& fields) {
    fields.Inherit<AbstractNativeComponent>().Add("button", &NativeButton::button);
}

} // namespace Nuvo
