#pragma once

#include "game/common/records/cloneable_reward.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/widgets/child_widget_populator.h"

namespace Pellory {

/// Explains one reward. Its arguments are those of `RewardModelUtility::BuildRewardDetailArgs`.
class RewardDetailViewPopulator : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void Populate();
    void OnDeepLink(const ValueList& viewParams);

    RewardType rewardType = RewardType::NONE;
    int rewardId = 0;
    bool showOwnedCount = false;
    std::optional<int64_t> amount;
    Ref<ICloneableRewardInfo> reward;
};

/// Counts down to the next unit of a reward that regenerates, which only energy does.
class RewardRefreshCountdownChildPopulator : public ChildWidgetPopulator {
public:
    static constexpr const char* REWARD_TYPE_DATA_KEY = "reward_type_data";
    static constexpr const char* REWARD_ID_DATA_KEY = "reward_id_data";

    /// What a parent puts under the key that the countdown listens to.
    static ValueDictionary PopulateWidgetData(RewardType rewardType, int rewardId);

    void OnBaseDictionaryChangeFromParent(const ValueDictionary& dictionary) override;
    void StartPopulating() override;

private:
    void Populate();

    std::optional<RewardType> rewardType;
    std::optional<int> rewardId;
};

} // namespace Pellory
