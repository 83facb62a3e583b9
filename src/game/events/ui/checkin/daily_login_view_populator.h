#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/events/records/check_in.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// The view with the daily rewards. Its progress bar shows the milestones: the days on which the reward comes in a
/// chest.
class DailyLoginViewPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<DailyLoginViewPopulator>& fields);

    /// Returns how far the bar with the milestones is filled, from 0 to 1. The milestones are equally far apart on the
    /// bar, however many days lie between them.
    static float GetMilestoneProgress(const std::vector<int>& milestoneDays, int nextDayToCollect);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    using Rewards = Dictionary<int, Ref<CheckInReward>>;

    static constexpr int MILESTONE_START_DAY = 1;

    void Refill();
    void FillRewards(const Rewards& rewards);
    void FillCollectState(const UserCheckInRewardStatus& status);
    void FillMilestones(const Rewards& rewards);
    /// Returns the data that the list of rewards and the list of milestones both show for a day.
    DictionaryRef DayData(int day) const;
    void OnCollect();

    /// This view itself, so that it can be presented again after a chest was opened.
    ViewLayerPair selfViewLayer;
    Handle<SceneNode> burstOrigin;

    bool canCheckIn = false;
    int nextCheckInDay = 0;
};

} // namespace Pellory
