#include "engine/data/type_registry.h"
#include "game/chat/model/chat_api.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/stores/config_store.h"
#include "runtime/unicode.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Lets the player describe what is wrong with a message, and then sends the report.
class ReportContextInputPopulator final : public ViewWidgetPopulator {
private:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;

    void OnInputReportContext(const std::string& context);
    void OnSubmitReportContext(const std::string& context);
    void Send(const std::string& context);

    /// The report without its `context`, which is set when the player sends it.
    MessageReport report;
    Callback<> onMessagesUpdated;
    int reportContextMaxLength = 0;
    int reportContextMinLength = 0;
};

void ShowToast(const LocalizedString& message) {
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic, message);
}

void ShowFailure() {
    ShowToast("Failed to report the message!");
}

} // namespace

void ReportContextInputPopulator::RuntimeInitialize() {
    // The report context is the text in which the player explains the report.
    reportContextMinLength = ConfigStore::Config().reportedMessageContextMinLength;
    // If the server sends 0 as the maximum, `Limit` returns the largest number instead.
    reportContextMaxLength = ConfigStore::Limit(&GameConfig::reportedMessageContextMaxLength);
    AddCallback("on_submit_report_context", &ReportContextInputPopulator::OnSubmitReportContext);
    AddCallback("on_input_report_context", &ReportContextInputPopulator::OnInputReportContext);
    widgetData["is_submittable"] = false;
    SetDirty();
}

void ReportContextInputPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, report.message, report.messageTimestamp, report.authorId, report.profileWallOwnerId,
                  report.source, report.reason, onMessagesUpdated);
}

void ReportContextInputPopulator::OnInputReportContext(const std::string& context) {
    const int length = Utf16Length(context);
    widgetData["is_submittable"] = reportContextMinLength <= length && length <= reportContextMaxLength;
    SetDirty();
}

void ReportContextInputPopulator::OnSubmitReportContext(const std::string& context) {
    const int length = Utf16Length(context);
    // Both texts name the usual limits, even if the server has set others.
    if (length < reportContextMinLength)
        return ShowToast("Please provide us more context.\nMinimum 10 characters");
    if (length > reportContextMaxLength)
        return ShowToast("Maximum 140 characters");
    ConfirmationPopupController::Instance().Show(
        LocalizedString("Are you sure?"), LocalizedString("The message will be reported.\n\nDo you wish to continue?"),
        {this, [this, context] { Send(context); }}, LocalizedString("OK"), LocalizedString("Cancel"));
}

void ReportContextInputPopulator::Send(const std::string& context) {
    if (report.authorId) {
        report.context = context;
        const auto onReported = [refresh = onMessagesUpdated](const Value&) {
            ShowToast("The message has been reported!");
            // Fills the cells of the messages again, because they contain the time of the player's last report, which
            // has just changed.
            refresh.InvokeIfSet();
        };
        ChatAPI::ReportPlayer(
            report, onReported, [](const Value&, const std::string&) { ShowFailure(); },
            /*retry=*/false);
    } else {
        ShowFailure();
    }
    ViewManager::Instance().DismissAllViewsInLayer(PelloryViewConstants::LayerModal());
    // This callback also deselects the message.
    onMessagesUpdated.InvokeIfSet();
}

const Registration reportContextInputPopulator([](TypeRegistry& types) { types.Add<ReportContextInputPopulator>(); });

} // namespace Pellory
