#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/events/records/check_in.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// The track of daily rewards, with its milestones along a bar.
class DailyLoginViewPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<DailyLoginViewPopulator>& fields);

    /// Where the player stands between the first day and the last milestone, from 0 to 1. Each milestone is as far from
    /// the one before, however many days lie between them.
    static float GetMilestoneProgress(const std::vector<int>& milestoneDays, int nextDay);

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
    /// What both lists say about a day.
    ValueDictionary DataOf(int day) const;
    void OnCollect();

    /// To open it again after a chest.
    ViewLayerPair selfViewLayer;
    Handle<SceneNode> burstOrigin;

    bool canCheckIn = false;
    int nextCheckInDay = 0;
};

} // namespace Pellory
