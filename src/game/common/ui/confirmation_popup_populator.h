#pragma once

#include "game/common/ui/popup_populator.h"

namespace Pellory {

/// `Currency` shows the image and its description as a price.
NAMED_ENUM(ConfirmationPopupType, Regular, Currency, WithImage);

/// What a confirmation may have besides its question.
struct ConfirmationOptions {
    std::string extraMessage = {};
    std::string imageAsset = {};
    std::string imageDescription = {};
    /// What else is paid, as `CostListWidgetDataFactory` lists it.
    ValueList costs = {};
    ConfirmationPopupType type = ConfirmationPopupType::Regular;
    /// Whoever confirms leaves or loses something, so the button that declines is the inviting one.
    bool isLoss = false;
    /// Asked once a second and before the answer, for a price that falls. Without a value the question closes: what it
    /// is about has gone, or whoever asked.
    Callback<std::optional<std::string>()> getImageDescription = {};
    /// Runs when a control of the popup declines; the back key only closes it.
    Completion<> onDismiss = {};
};

/// A question whose buttons call "on_confirm" and "dismiss_view". Only the first answer counts.
class ConfirmationPopupPopulator : public PopupPopulator {
public:
    static ValueList BuildArgs(const std::string& title, const std::string& message, const Completion<>& onConfirm,
                               const std::string& buttonText, const std::string& cancelButtonText,
                               const ConfirmationOptions& options = {});

    void DismissView() override { Answer(dismissAction); }

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void Answer(Completion<> action);
    void FollowSubject();

    Completion<> confirmAction;
    Completion<> dismissAction;
    Callback<std::optional<std::string>()> getImageDescription;
};

} // namespace Pellory
