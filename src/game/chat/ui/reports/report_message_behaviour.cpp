/*
 * Keeps the selection and the waiting time for reporting messages on a screen. The screen calls
 * `Initialize` first, then lets `PopulateMessage` mark its rows. A changed selection runs the
 * screen's refresh callback, which fills the rows again. A click on report either tells the player
 * how long to wait or opens the view for the reason, which gets a callback that clears the
 * selection.
 */
#include "game/chat/ui/reports/report_message_behaviour.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/alert_popup_controller.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/time_sync_store.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

// Until this has run, the cooldown is 0 and there is no screen to refresh.
void ReportMessageBehaviour::Initialize(Callback<> refresh) {
    onMessagesUpdated = std::move(refresh);
    reportedMessageCooldownSeconds = ConfigStore::Config().reportedMessageCooldownSeconds;
}

void ReportMessageBehaviour::PopulateMessage(const DictionaryRef& row, int messageId) const {
    // An empty selection is unequal to every id, so no row is marked then.
    row["is_selected"] = selectedMessageId == messageId;
}

void ReportMessageBehaviour::SetSelectedMessageId(int messageId) {
    // With message 7 selected, a click on 7 clears the selection, and a click on 9 moves it to 9.
    const bool isAlreadySelected = selectedMessageId == messageId;
    selectedMessageId = isAlreadySelected ? std::nullopt : std::optional(messageId);
    onMessagesUpdated();
}

void ReportMessageBehaviour::OnReportClicked(const ListRef& args) {
    // The sixth argument serves just the cooldown check and isn't passed on to the next view.
    const auto lastReportTimestamp = args.Get(5).As<std::optional<int64_t>>();
    if (!IsReportMessageCooldownExpired(lastReportTimestamp))
        return ShowTimeForNextReport(lastReportTimestamp);
    // Deselects the message, and refreshes the screen.
    const Callback<> onReported{this, &ReportMessageBehaviour::OnMessagesUpdated};
    // The first five arguments say which message it is, who wrote it and where.
    ViewManager::Instance().PresentView(reportedMessageChooseReasonView,
                                        {args.Get(0), args.Get(1), args.Get(2), args.Get(3), args.Get(4), onReported});
}

int64_t ReportMessageBehaviour::GetSecondsToNextReport(std::optional<int64_t> lastReportTimestamp) const {
    if (!lastReportTimestamp)
        return 0;
    const double now = TimeSyncStore::Instance().CurrentServerTimestamp();
    // Negative once the wait is over. The cast cuts off fractions: a report at 1000 with a
    // cooldown of 60 leaves 29 at 1030.4, and 0 at 1059.5, which already counts as expired.
    return static_cast<int64_t>(static_cast<double>(*lastReportTimestamp + reportedMessageCooldownSeconds) - now);
}

void ReportMessageBehaviour::ShowTimeForNextReport(std::optional<int64_t> lastReportTimestamp) const {
    const std::string wait =
        LocalizationUtility::FormatAbbreviatedTimeSpanFromSeconds(GetSecondsToNextReport(lastReportTimestamp));
    AlertPopupController::Instance().Show(LocalizedString("Not so fast"),
                                          Format(LocalizedString("Next report available in {0}"), wait),
                                          LocalizedString("OK"));
}

void ReportMessageBehaviour::OnMessagesUpdated() {
    // Must come before the refresh, because `PopulateMessage` reads the selection while the rows
    // are filled.
    selectedMessageId.reset();
    onMessagesUpdated();
}

void ReportMessageBehaviour::Describe(Fields<ReportMessageBehaviour>& fields) {
    fields.Add("chooseReasonView", &ReportMessageBehaviour::reportedMessageChooseReasonView);
}

const Registration reportMessageBehaviour([](TypeRegistry& types) { types.Add<ReportMessageBehaviour>(); });

} // namespace Pellory
