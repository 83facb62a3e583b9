#pragma once

#include "game/common/ui/popup_populator.h"

namespace Pellory {

/// The types of confirmation popups. `Currency` shows a price: the image is the icon of the currency, and the text next
/// to it is the amount.
NAMED_ENUM(ConfirmationPopupType, Regular, Currency, WithImage);

/// The optional parts of a confirmation popup.
struct ConfirmationOptions {
    std::string extraMessage = {};
    std::string imageAsset = {};
    std::string imageDescription = {};
    /// The costs that a popup of the type `Currency` shows, in the format of `CostListWidgetDataFactory`.
    ListRef costs = {};
    ConfirmationPopupType type = ConfirmationPopupType::Regular;
    /// Whether the player leaves or loses something by confirming. The popup then highlights the button that declines.
    bool isDestructive = false;
    /// Returns the current text for `imageDescription`, such as a price that falls over time. The popup calls this once
    /// a second, and again when the player confirms. It closes if the result is null, or if the owner of the callback
    /// is gone.
    Callback<std::optional<std::string>()> getImageDescription = {};
    /// Runs when the player declines with a button. Also runs if the popup closes because `getImageDescription` has
    /// returned null. Doesn't run if the popup is closed in another way, such as with the back key.
    Completion<> onDismiss = {};
};

/// A question with two buttons, which call "on_confirm" and "dismiss_view". Only the first tap on a button counts.
class ConfirmationPopupPopulator : public PopupPopulator {
public:
    static ListRef BuildArgs(const std::string& title, const std::string& message, const Completion<>& onConfirm,
                             const std::string& buttonText, const std::string& cancelButtonText,
                             const ConfirmationOptions& options = {});

    void DismissView() override { CloseWith(dismissAction); }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void CloseWith(Completion<> action);
    void RefreshImageDescription();

    Completion<> confirmAction;
    Completion<> dismissAction;
    Callback<std::optional<std::string>()> getImageDescription;
};

} // namespace Pellory
