#pragma once

#include "game/common/ui/popup_populator.h"

namespace Pellory {

/// A message with one button, which calls "dismiss_view". Present it as `PelloryViewConstants::viewAlertPopup`.
class AlertPopupPopulator : public PopupPopulator {
public:
    /// `closeAction` runs when the alert has gone, however it was dismissed.
    static ValueList BuildArgs(const std::string& title, const std::string& message, const std::string& buttonText,
                               const Completion<>& closeAction = {}, const PopupExtras& extras = {});

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;

private:
    void OnViewDismiss(TransitionType transition);

    Completion<> closeAction;
};

} // namespace Pellory
