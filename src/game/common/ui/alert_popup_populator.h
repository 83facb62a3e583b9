#pragma once

#include "game/common/ui/popup_populator.h"

namespace Pellory {

/// A popup with a message and one button, which calls "dismiss_view". To open it, present
/// `PelloryViewConstants::viewAlertPopup`.
class AlertPopupPopulator : public PopupPopulator {
public:
    /// Builds the arguments of the view. `closeAction` runs after the alert has closed, even if the player didn't tap
    /// the button.
    static ListRef BuildArgs(const std::string& title, const std::string& message, const std::string& buttonText,
                             const Completion<>& closeAction = {}, const PopupExtras& extras = {});

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;

private:
    void OnViewDismiss(TransitionType transition);

    Completion<> closeAction;
};

} // namespace Pellory
