/*
 * Fills the view of the daily rewards and handles its collect button. A change of the check-in
 * status, or the moment when the next reward becomes available, leads to Refill, which stores the
 * day and the collectable state and then fills the rewards, the button with its timer, and the
 * milestones. Collecting goes through UICheckInService, and if the reward comes in a chest, the
 * view closes for the reveal and returns afterwards.
 */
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

// Expects the milestone days in ascending order and a next day of at least 1. With milestones 7,
// 14 and 28 and next day 10, the bounds are 1, 7, 14 and 28. One section is full, and 3 of the 7
// days of the second are done, so the result is (1 + 3/7) / 3, about 0.48.
float DailyLoginViewPopulator::GetMilestoneProgress(const std::vector<int>& milestoneDays, int nextDayToCollect) {
    // The bar has one section for each milestone. All sections have the same length, and the first begins at day 1.
    std::vector<int> sectionBounds{MILESTONE_START_DAY};
    sectionBounds.insert(sectionBounds.end(), milestoneDays.begin(), milestoneDays.end());
    const size_t sectionCount = sectionBounds.size() - 1;
    size_t fullSections = 0;
    // The comparison is strict, so a milestone that is next to collect doesn't count as passed.
    // Its section is still filled completely by the division below: for day 7 of the first
    // section, (7 - 1) / 6 is 1.
    while (fullSections < sectionCount && sectionBounds[fullSections + 1] < nextDayToCollect)
        ++fullSections;
    // Reached when the last milestone is passed, and also when there are no milestones. In the
    // second case this avoids a division by zero at the end.
    if (fullSections == sectionCount)
        return 1;
    const int sectionStart = sectionBounds[fullSections];
    const int sectionDays = sectionBounds[fullSections + 1] - sectionStart;
    // A milestone on day 1 makes a section from 1 to 1, which has no days to divide by. It stays
    // empty until day 1 is collected.
    const float filledPart =
        sectionDays > 0 ? static_cast<float>(nextDayToCollect - sectionStart) / static_cast<float>(sectionDays) : 0;
    return (static_cast<float>(fullSections) + filledPart) / static_cast<float>(sectionCount);
}

void DailyLoginViewPopulator::RuntimeInitialize() {
    AddCallback("on_collect", &DailyLoginViewPopulator::OnCollect);
}

void DailyLoginViewPopulator::StartRuntimePopulating() {
    // The status alone isn't enough to watch, because a reward can become available just through
    // the passing of time. ObserveNextDay covers that case.
    CallNowAndOnChange(&DailyLoginViewPopulator::Refill, CheckInStore::Instance().checkInRewardStatus,
                       &UICheckInService::ObserveNextDay);
}

void DailyLoginViewPopulator::Refill() {
    const Ref<UserCheckInRewardStatus> status = CheckInStore::Instance().checkInRewardStatus.Val();
    // Without a status, the widget data stays as it was.
    if (!status)
        return;
    // These two members must be set before the calls below, because DayData, FillCollectState and
    // FillMilestones read them.
    canCheckIn = UserCheckInRewardStatusExtension::CanCheckIn(*status);
    nextCheckInDay = status->nextCheckInDay;
    const Rewards& rewards = CheckInRewardTrackUtils::GetCheckInRewards(status->trackId);
    FillRewards(rewards);
    FillCollectState(*status);
    FillMilestones(rewards);
}

void DailyLoginViewPopulator::FillRewards(const Rewards& rewards) {
    // A day without a reward gets an empty cell, because the first cell is for day 1, the second for day 2, and so on.
    const ListRef days;
    // The number of entries serves as the number of the last day, so the keys have to run from 1
    // without gaps.
    for (int day = 1; day <= rewards.Count(); ++day) {
        const Ref<CheckInReward> reward = rewards.Get(day);
        const DictionaryRef data = reward ? DayData(day) : DictionaryRef();
        if (reward) {
            data["is_milestone"] = reward->milestone;
            data["reward_item"] = RewardDetailWidgetDataFactory::PopulateRewardDescription(
                /*data=*/{}, reward, /*shouldRemoveHiddenRewards=*/true, /*useSubCellIdentifiers=*/true);
        }
        days.Add(data);
    }
    widgetData["daily_reward_list"] = days;
}

void DailyLoginViewPopulator::FillCollectState(const UserCheckInRewardStatus& status) {
    using enum PelloryButtonChildWidgetPopulator::ButtonState;
    const bool hasNextDay = UserCheckInRewardStatusExtension::HasNextCheckIn(status);
    // A next day can exist while today's reward is still uncollected, so the timer shows only once
    // there is nothing to collect. After the last day, both the button and the timer are inactive.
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
    const ListRef milestones;
    for (const int day : milestoneDays) {
        const DictionaryRef data = DayData(day);
        // Also false for the day of the next check-in. "can_collect" says whether its reward can be collected.
        data["to_be_collected"] = day > nextCheckInDay;
        // The last milestone counts as final only if it falls on the last day of the track.
        data["is_final_milestone_reward"] = day == rewards.Count();
        milestones.Add(data);
    }
    widgetData["milestone_reward_list"] = milestones;
}

DictionaryRef DailyLoginViewPopulator::DayData(int day) const {
    // With nextCheckInDay 5, days 1 to 4 are collected, day 5 is collectable only if canCheckIn is
    // set, and day 6 is neither.
    return {{"day_number", day},
            {"is_collected", day < nextCheckInDay},
            {"can_collect", day == nextCheckInDay && canCheckIn}};
}

void DailyLoginViewPopulator::OnCollect() {
    if (!canCheckIn)
        return;
    // Runs before the reward is revealed. The returned function runs after the reveal.
    const auto onCollected = [self = Handle(this)](RewardRevealType revealType) -> Completion<> {
        // The server's answer can arrive after this view is gone, so the handle is checked before
        // use. An empty layer name means that there is no presented view to close.
        const std::string layerName = self ? self->CurrentLayer() : "";
        const bool isPresented = !layerName.empty();
        if (revealType != RewardRevealType::CHEST_OPENING || !isPresented)
            return {};
        // A chest is opened on the full screen. Closes this view meanwhile, and presents it again afterwards.
        const ViewLayerPair view = self->selfViewLayer;
        // The pair was copied before this call, so the function that presents the view again
        // doesn't need this object.
        self->DismissView();
        const auto presentAgain = [view] { ViewManager::Instance().PresentView(view); };
        return presentAgain;
    };
    UICheckInService::Collect(burstOrigin, onCollected);
}

const Registration dailyLoginViewPopulator([](TypeRegistry& types) { types.Add<DailyLoginViewPopulator>(); });

} // namespace Pellory
