/*
 * Fills a list with two sections, the player's own help requests and the helpable ones of the
 * group. On start it shows what `TimerStore` already holds and then fetches the requests from the
 * server. Any change to either watched collection rebuilds the whole list, so the callbacks for
 * sending help don't touch the cells themselves. `listStatus` follows the fetch and whether the
 * list is empty.
 */
#include "engine/data/type_registry.h"
#include "game/common/timers/timer_api.h"
#include "game/common/timers/timer_service.h"
#include "game/common/timers/timer_store.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/common_widget_data_factory.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/groups/ui/timer_display_setting.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

/// Lists the player's own requests for help with timers, and then the requests of other members that the player can
/// still help with.
class TimerHelpListPopulator : public ViewWidgetPopulator {
public:
    static void Describe(Fields<TimerHelpListPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void FetchRequests();
    void Refill();
    DictionaryRef DataOf(const TimerHelpRequest& request) const;

    AwaitedList listStatus{*this, widgetData};
    Ref<TimerDisplaySetting> settings;
};

} // namespace

// `DataOf` uses `settings` without a null check, so the data for this populator has to set it.
void TimerHelpListPopulator::Describe(Fields<TimerHelpListPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("settings", &TimerHelpListPopulator::settings);
}

void TimerHelpListPopulator::RuntimeInitialize() {
    // The request comes from the `send_help_params` that `Refill` puts into each group cell. The
    // success callback is empty because the list is rebuilt when the store changes.
    AddCallback("on_send_help", [](const Ref<TimerHelpRequest>& request) {
        TimerAPI::SendTimerHelps(request->userId, request->timerType, request->slot, /*success=*/{}, /*failure=*/{},
                                 /*retry=*/true);
    });
    AddCallback("on_help_all", [] { TimerAPI::SendTimerHelpsAll(/*success=*/{}, /*failure=*/{}, /*retry=*/true); });
}

void TimerHelpListPopulator::StartRuntimePopulating() {
    TimerStore& timers = TimerStore::Instance();
    // Fills the list at once from the stored requests, so that they are visible while the fetch is
    // still running.
    CallNowAndOnChange(&TimerHelpListPopulator::Refill, timers.userHelpRequests, timers.groupHelpRequests);
    FetchRequests();
}

// Passes itself as the action to repeat, so another attempt after a failure is tracked like the
// first one.
void TimerHelpListPopulator::FetchRequests() {
    const auto call = listStatus.TrackCall(/*repeatAfterFailure=*/{this, &TimerHelpListPopulator::FetchRequests});
    TimerAPI::GetTimerHelpRequests({this, call.OnSuccess()}, {this, call.OnFailure()}, /*retry=*/true);
}

void TimerHelpListPopulator::Refill() {
    const std::vector<Ref<TimerHelpRequest>> ownRequests = TimerStore::Instance().userHelpRequests.Values();
    const std::vector<Ref<TimerHelpRequest>> helpableRequests = TimerService::GetHelpableGroupHelpRequests();

    const CellList cells;
    // A header appears only above a section that has requests. With two own requests and no
    // helpable ones, the list has three cells: one header with the count 2 and two requests.
    if (!ownRequests.empty())
        cells.Add("user_header", {{"request_count", ownRequests.size()}});
    for (const Ref<TimerHelpRequest>& request : ownRequests)
        cells.Add("user_request", DataOf(*request));
    if (!helpableRequests.empty())
        cells.Add("group_header", {{"request_count", helpableRequests.size()}});
    for (const Ref<TimerHelpRequest>& request : helpableRequests)
        cells.Add("group_request", DataOf(*request))["send_help_params"] = ListRef{request};
    widgetData["help_list"] = cells;
    // Headers never stand alone, so the list has no cells exactly when both sections have no
    // requests.
    listStatus.SetIsEmpty(cells.IsEmpty());
    widgetData["is_help_all_actionable"] = !helpableRequests.empty();
}

// Builds the data that both kinds of request cells share. The identifier joins the user id, the
// timer type and the slot, the same three values that `on_send_help` sends to say which timer to
// help.
DictionaryRef TimerHelpListPopulator::DataOf(const TimerHelpRequest& request) const {
    const int received = TimerHelpRequestExtension::GetHelpCount(request);
    const int cap = request.maxHelpCount;
    return {{"data_identifier", Format("{0}:{1}:{2}", request.userId, EnumName(request.timerType), request.slot)},
            {"member_name", request.username},
            {"avatar", AvatarWidgetPopulator::PopulateWidgetData(request.avatarId)},
            {"upgrade_name", settings->GetTitle(request)},
            {"upgrade_description", settings->GetDescription(request)},
            {"help_received_progress", CommonWidgetDataFactory::Progress(received, cap)},
            {"help_received_number", received},
            {"help_received_cap", cap}};
}

// The class is in an unnamed namespace, so other files can't refer to it by name. This adds it to
// the type registry.
const Registration timerHelpListPopulator([](TypeRegistry& types) { types.Add<TimerHelpListPopulator>(); });

} // namespace Pellory
