#pragma once

#include "ui/text/abstract_native_component.h"

namespace Engine {
class Button;
}

namespace Nuvo {

/// Lets a native button click the one on its node, which it can do while the platform's keyboard is up.
class NativeButton final : public AbstractNativeComponent {
public:
    bool Interactable() const;
    void SetInteractable(bool value);

    void OnNativeEditUpdate(const ValueDictionary& message) override;

    static void Describe(Fields<NativeButton>& fields);

protected:
    void CreateNative() override;
    void OnDestroy() override;

private:
    Button& GetButton() const;

    Handle<Button> button;
};

} // namespace Nuvo
