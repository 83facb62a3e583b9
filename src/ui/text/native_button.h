#pragma once

#include "ui/text/abstract_native_component.h"

namespace Engine {
class Button;
}

namespace Nuvo {

/// Lets a native button replace a button of the game. The native button can also be tapped while the platform's
/// keyboard is open.
class NativeButton final : public AbstractNativeComponent {
public:
    bool Interactable() const;
    void SetInteractable(bool value);

    void OnNativeEditUpdate(const DictionaryRef& message) override;

    static void Describe(Fields<NativeButton>& fields);

protected:
    void CreateNative() override;
    void OnDestroy() override;

private:
    Button& GetButton() const;

    Handle<Button> button;
};

} // namespace Nuvo
