#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Engine {
class InputField;
}

namespace Pellory {

/// The view "Common/SearchItemPopup", in which the player enters a text to search for.
class SearchItemPopupPopulator : public ViewWidgetPopulator {
public:
    /// A callback that receives the entered text, without spaces around it. The popup closes if the callback returns
    /// true.
    using ConfirmCallback = Callback<bool(const std::string&)>;

    static ListRef BuildArgs(const std::string& title, const std::string& description,
                             const ConfirmCallback& onConfirm);

    void DoSearch();
    void ClearInputField();

    static void Describe(Fields<SearchItemPopupPopulator>& fields);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnSubmitInputField(std::string) { DoSearch(); }
    void OnInputFieldChanged(std::string) { UpdateClearButtonVisibility(); }
    void UpdateClearButtonVisibility();

    Handle<InputField> inputField;
    ConfirmCallback confirmCallback;
};

} // namespace Pellory
