#include "game/events/ui/checkin/daily_login_view_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/pellory_button_child_widget_populator.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/events/model/checkin/check_in_store.h"
#include "game/events/ui/checkin/ui_check_in_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void DailyLoginViewPopulator::Describe(Fields<DailyLoginViewPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("selfViewLayer", &DailyLoginViewPopulator::selfViewLayer)
        .Add("burstOrigin", &DailyLoginViewPopulator::burstOrigin);
}

float DailyLoginViewPopulator::GetMilestoneProgress(const std::vector<int>& milestoneDays, int nextDay) {
    std::vector<int> points{MILESTONE_START_DAY};
    points.insert(points.end(), milestoneDays.begin(), milestoneDays.end());
    const size_t last = points.size() - 1;
    size_t passed = 0;
    while (passed < last && points[passed + 1] < nextDay)
        ++passed;
    if (passed == last)
        return 1;
    const int length = points[passed + 1] - points[passed];
    const float part = length > 0 ? static_cast<float>(nextDay - points[passed]) / static_cast<float>(length) : 0;
    return (static_cast<float>(passed) + part) / static_cast<float>(last);
}

void DailyLoginViewPopulator::RuntimeInitialize() {
    AddCallback("on_collect", &DailyLoginViewPopulator::OnCollect);
}

void DailyLoginViewPopulator::StartRuntimePopulating() {
    KeepFilled(&DailyLoginViewPopulator::Refill, CheckInStore::Instance().checkInRewardStatus,
               &UICheckInService::NextDay);
}

void DailyLoginViewPopulator::Refill() {
    const Ref<UserCheckInRewardStatus> status = CheckInStore::Instance().checkInRewardStatus.Val();
    if (!status)
        return;
    canCheckIn = UserCheckInRewardStatusExtension::CanCheckIn(*status);
    nextCheckInDay = status->nextCheckInDay;
    const Rewards& rewards = CheckInRewardTrackUtils::GetCheckInRewards(status->trackId);
    FillRewards(rewards);
    FillCollectState(*status);
    FillMilestones(rewards);
}

void DailyLoginViewPopulator::FillRewards(const Rewards& rewards) {
    const ValueList days;
    for (int day = 1; day <= rewards.Count(); ++day) {
        const Ref<CheckInReward> reward = rewards.Get(day);
        const ValueDictionary data = reward ? DataOf(day) : ValueDictionary();
        if (reward) {
            data["is_milestone"] = reward->milestone;
            data["reward_item"] = RewardDetailWidgetDataFactory::PopulateRewardDescription({}, reward, true, true);
        }
        days.Add(data);
    }
    widgetData["daily_reward_list"] = days;
}

void DailyLoginViewPopulator::FillCollectState(const UserCheckInRewardStatus& status) {
    using enum PelloryButtonChildWidgetPopulator::ButtonState;
    const bool hasNextDay = UserCheckInRewardStatusExtension::HasNextCheckIn(status);
    const bool isWaiting = !canCheckIn && hasNextDay;
    widgetData["has_next_day"] = hasNextDay;
    widgetData["can_collect"] = canCheckIn;
    widgetData["collect_button"] =
        PelloryButtonChildWidgetPopulator::PopulateWidgetData(canCheckIn ? HIGHLIGHTED : UNACTIONABLE);
    widgetData["has_next_collect_timer"] = isWaiting;
    widgetData["next_collect_timer"] = TimerWidgetPopulator::PopulateWidgetData(
        isWaiting ? TimerTrackingController::Instance().GetTracker(TimerType::NEXT_CHECK_IN, status.trackId) : nullptr);
}

void DailyLoginViewPopulator::FillMilestones(const Rewards& rewards) {
    const std::vector<int> milestoneDays = CheckInRewardUtils::GetMilestoneRewardDays(rewards);
    widgetData["milestone_reward_progress_value"] = GetMilestoneProgress(milestoneDays, nextCheckInDay);
    widgetData["next_day_number"] = nextCheckInDay;
    const ValueList milestones;
    for (const int day : milestoneDays) {
        const ValueDictionary data = DataOf(day);
        data["to_be_collected"] = day > nextCheckInDay;
        data["is_final_milestone_reward"] = day == rewards.Count();
        milestones.Add(data);
    }
    widgetData["milestone_reward_list"] = milestones;
}

ValueDictionary DailyLoginViewPopulator::DataOf(int day) const {
    return {{"day_number", day},
            {"is_collected", day < nextCheckInDay},
            {"can_collect", day == nextCheckInDay && canCheckIn}};
}

void DailyLoginViewPopulator::OnCollect() {
    if (!canCheckIn)
        return;
    UICheckInService::Collect(burstOrigin, [self = Handle(this)](RewardRevealType revealType) -> Completion<> {
        if (revealType != RewardRevealType::CHEST_OPENING || !self || self->CurrentLayer().empty())
            return {};
        // Closes this view while the chest is opened, and presents it again afterwards.
        const ViewLayerPair view = self->selfViewLayer;
        self->DismissView();
        return [view] { ViewManager::Instance().PresentView(view); };
    });
}

const Registration dailyLoginViewPopulator([](TypeRegistry& types) { types.Add<DailyLoginViewPopulator>(); });

} // namespace Pellory
