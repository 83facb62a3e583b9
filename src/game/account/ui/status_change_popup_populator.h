#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct StatusMessage;

/// Lets the player change the motto on their profile, which others can see. The code calls it the status message.
class StatusChangePopupPopulator final : public ViewWidgetPopulator {
public:
    using SuccessAction = Callback<void(std::string)>;

    /// `message` is the player's current motto. `onSuccess` receives the new one.
    static ListRef BuildArgs(const std::string& message, const SuccessAction& onSuccess) {
        return {message, onSuccess};
    }

protected:
    void RuntimeInitialize() override;
    void DesignerInitialize() override;
    void RuntimeSetup(const ListRef& args) override { ReadArguments(args, currentStatusInput, onSuccess); }
    void StartRuntimePopulating() override;

private:
    void OnChangeStatus(const std::string& text);
    void OnStatusChanged(const StatusMessage& status);

    std::string currentStatusInput;
    SuccessAction onSuccess;
};

} // namespace Pellory
