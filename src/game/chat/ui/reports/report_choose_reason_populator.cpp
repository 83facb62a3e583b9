#include "game/chat/ui/reports/report_choose_reason_populator.h"

#include "game/chat/ui/ui_chat_service.h"
#include "game/common/ui/cell_list.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void ReportChooseReasonPopulator::Describe(Fields<ReportChooseReasonPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("contextView", &ReportChooseReasonPopulator::reportedMessageContextView);
}

void ReportChooseReasonPopulator::RuntimeInitialize() {
    AddCallback("on_reason_clicked", [this](int reason) {
        ViewManager::Instance().PresentView(
            reportedMessageContextView,
            {message, messageTimestamp, reportedUserId, targetedUserId, source, reason, onMessagesUpdated});
    });
    const CellList reasons;
    for (const EnumNames::Member& member : NamesOf(ReportedMessageReason()).Members()) {
        const auto reason = static_cast<ReportedMessageReason>(member.value);
        reasons.Add({{"reason_text", UIChatService::GetReportedMessageReasonString(reason)},
                     {"reason_clicked_params", ValueList{reason}}});
    }
    widgetData["reason_list"] = reasons;
    SetDirty();
}

void ReportChooseReasonPopulator::RuntimeSetup(const ValueList& args) {
    ReadArguments(args, message, messageTimestamp, reportedUserId, targetedUserId, source, onMessagesUpdated);
}

} // namespace Pellory
