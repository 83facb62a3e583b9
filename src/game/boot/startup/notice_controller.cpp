/*
 * Fills one reusable notice panel and reacts to its two buttons. Both ways of showing a notice
 * first store the callbacks and set the labels, then end in `Show`, which sets the message and
 * switches the buttons and the panel on or off. The callbacks stay stored until the next notice
 * replaces them, so a button press runs the callback of the latest notice.
 */
#include "game/boot/startup/notice_controller.h"

#include "engine/controls/button.h"
#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "game/core/records/startup_notice.h"
#include "runtime/fields.h"

namespace Pellory {

void NoticeController::Describe(Fields<NoticeController>& fields) {
    fields.Add("viewContainer", &NoticeController::viewContainer)
        .Add("titleText", &NoticeController::titleText)
        .Add("messageText", &NoticeController::messageText)
        .Add("actionText", &NoticeController::actionText)
        .Add("dismissText", &NoticeController::dismissText)
        .Add("actionButton", &NoticeController::actionButton)
        .Add("dismissButton", &NoticeController::dismissButton);
}

void NoticeController::ShowNotice(const std::string& title, const std::string& message, const std::string& actionLabel,
                                  Callback<> action, const std::string& dismissLabel, Callback<> dismissed,
                                  bool dismissEnabled) {
    onAction = std::move(action);
    onDismiss = std::move(dismissed);
    titleText->SetText(title);
    actionText->SetText(actionLabel);
    // A notice without a dismiss button needs no label for it.
    if (!dismissLabel.empty())
        dismissText->SetText(dismissLabel);
    Show(message, /*hasAction=*/true, dismissEnabled);
}

void NoticeController::ShowStartupNotice(const StartupNotice& startupNotice, Callback<> dismissed) {
    // A blocking notice gets no dismiss callback and no dismiss button. Assigning null also drops
    // the callback that an earlier notice may have left.
    const bool isBlocking = StartupNoticeExtension::IsBlocking(startupNotice);
    onDismiss = isBlocking ? nullptr : std::move(dismissed);
    // Without an action, `onAction` is empty, so the button is hidden and its old label doesn't
    // matter.
    onAction = StartupNoticeExtension::GetAction(startupNotice);
    // `GetSafeActionText` returns a default if the notice has no text for the button.
    if (onAction)
        actionText->SetText(StartupNoticeExtension::GetSafeActionText(startupNotice));
    Show(startupNotice.text, /*hasAction=*/static_cast<bool>(onAction), /*isDismissible=*/!isBlocking);
}

void NoticeController::Show(const std::string& message, bool hasAction, bool isDismissible) {
    messageText->SetText(message);
    actionButton->Node().SetActive(hasAction);
    dismissButton->Node().SetActive(isDismissible);
    // Comes last, so that the panel appears with its new text and buttons.
    viewContainer->SetActive(true);
}

void NoticeController::Hide() {
    viewContainer->SetActive(false);
}

void NoticeController::OnDismissTriggered() {
    // Hides first, because the callback may show another notice, which a later `Hide` would close.
    Hide();
    onDismiss.InvokeIfSet();
}

const Registration noticeController([](TypeRegistry& types) {
    types.Add<NoticeController>()
        .Method("OnActionTriggered", &NoticeController::OnActionTriggered)
        .Method("OnDismissTriggered", &NoticeController::OnDismissTriggered);
});

} // namespace Pellory
