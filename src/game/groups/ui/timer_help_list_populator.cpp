#include "game/groups/ui/timer_help_list_populator.h"

#include "game/common/timers/timer_api.h"
#include "game/common/timers/timer_service.h"
#include "game/common/timers/timer_store.h"
#include "game/common/ui/common_widget_data_factory.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/groups/ui/timer_display_setting.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

ValueDictionary HeaderCell(const char* cellIdentifier, size_t requestCount) {
    return {{"cell_identifier", cellIdentifier}, {"request_count", static_cast<int>(requestCount)}};
}

} // namespace

void TimerHelpListPopulator::Describe(Fields<TimerHelpListPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("settings", &TimerHelpListPopulator::settings);
}

void TimerHelpListPopulator::RuntimeInitialize() {
    AddCallback("on_send_help", &TimerHelpListPopulator::OnSendHelp);
    AddCallback("on_help_all", [] { TimerAPI::SendTimerHelpsAll({}, {}, /*retry=*/true); });
}

void TimerHelpListPopulator::StartRuntimePopulating() {
    observations.Observe(TimerStore::Instance().userHelpRequests, {this, &TimerHelpListPopulator::Refill});
    observations.Observe(TimerStore::Instance().groupHelpRequests, {this, &TimerHelpListPopulator::Refill});
    Refill();
}

void TimerHelpListPopulator::Refill() {
    const std::vector<Ref<TimerHelpRequest>> own = TimerStore::Instance().userHelpRequests.Values();
    const std::vector<Ref<TimerHelpRequest>> helpable = TimerService::GetHelpableGroupHelpRequests();

    const ValueList cells;
    if (!own.empty())
        cells.Add(HeaderCell("user_header", own.size()));
    for (const Ref<TimerHelpRequest>& request : own)
        cells.Add(RequestCell(*request, "user_request"));
    if (!helpable.empty())
        cells.Add(HeaderCell("group_header", helpable.size()));
    for (const Ref<TimerHelpRequest>& request : helpable) {
        const ValueDictionary cell = RequestCell(*request, "group_request");
        cell["send_help_params"] = ValueList{request};
        cells.Add(cell);
    }
    widgetData["help_list"] = cells;
    widgetData["is_empty"] = cells.IsEmpty();
    widgetData["is_help_all_actionable"] = !helpable.empty();
    SetDirty();
}

ValueDictionary TimerHelpListPopulator::RequestCell(const TimerHelpRequest& request, const char* cellIdentifier) const {
    const int received = TimerHelpRequestExtension::GetHelpCount(request);
    const int cap = request.maxHelpCount;
    return {{"cell_identifier", cellIdentifier},
            {"data_identifier", Format("{0}:{1}:{2}", request.userId, EnumName(request.timerType), request.slot)},
            {"member_name", request.username},
            {"avatar", AvatarWidgetPopulator::PopulateWidgetData(request.avatarId)},
            {"upgrade_name", settings->GetTitle(request)},
            {"upgrade_description", settings->GetDescription(request)},
            {"help_received_progress", CommonWidgetDataFactory::Progress(received, cap)},
            {"help_received_number", received},
            {"help_received_cap", cap}};
}

void TimerHelpListPopulator::OnSendHelp(const Ref<TimerHelpRequest>& request) {
    TimerAPI::SendTimerHelps(request->userId, request->timerType, request->slot, {}, {}, /*retry=*/true);
}

} // namespace Pellory
