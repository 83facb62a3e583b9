#pragma once

#include "ui/widgets/input/abstract_input_widget.h"

namespace Engine {
class InputField;
}

namespace Nuvo {

/// Calls the populator when the text of its field has changed, and when the player has stopped editing it. To report a
/// submitted text, the view's XML must call `OnInputSubmitted`.
class InputWidget : public AbstractInputWidget {
public:
    void Setup(const ListRef& arguments = {}) override;

    std::string GetText() const override;
    void SetText(const std::string& text) override;
    void SetInteractable(bool interactable) override;

    static void Describe(Fields<InputWidget>& fields);
    static void Wire(InputWidget& widget);

    Handle<InputField> inputField;
    SceneEvent<std::string, std::string> onTextUpdated{this};
    SceneEvent<bool, bool> onInteractableUpdated{this};

private:
    void OnFieldEditEnded(std::string) { OnEndEdit(); }
};

} // namespace Nuvo
