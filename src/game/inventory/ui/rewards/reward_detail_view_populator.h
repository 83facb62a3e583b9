#pragma once

#include "game/common/records/cloneable_reward.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

/// Explains one reward. The arguments are those of `RewardModelUtility::BuildRewardDetailArgs`.
class RewardDetailViewPopulator : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void Populate();
    void OnDeepLink(const ListRef& viewParams);

    RewardType rewardType = RewardType::NONE;
    int rewardId = 0;
    bool showOwnedCount = false;
    std::optional<int64_t> amount;
    Ref<ICloneableRewardInfo> reward;
};

/// Counts down until the player gains more of a reward that refills by itself. Energy is the only such reward.
class RewardRefreshCountdownChildPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* REWARD_TYPE_DATA_KEY = "reward_type_data";
    static constexpr const char* REWARD_ID_DATA_KEY = "reward_id_data";

    /// Creates the widget data that tells this widget which reward to show. The parent view adds it to its own widget
    /// data.
    static DictionaryRef PopulateWidgetData(RewardType rewardType, int rewardId);

    void OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) override;
    void StartPopulating() override;

private:
    void Populate();

    std::optional<RewardType> rewardType;
    std::optional<int> rewardId;
};

} // namespace Pellory
