#pragma once

#include "foundation/localization/localized_string.h"
#include "game/common/records/cloneable_reward.h"
#include "game/common/ui/bubble_popover_widget_populator.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

/// The bubble about one reward in a march's loot. It says that the reward is protected from attackers, or how much of
/// it they can take.
class RewardCapDetailBubblePopulator : public BubblePopoverWidgetPopulator {
public:
    static ListRef BuildArgs(Vector3 worldPosition, RewardType rewardType, int rewardId, int64_t amount,
                             const DictionaryRef& protectedCapContext, const AttributeSourceFilter& sourceFilterFn);

    static void Describe(Fields<RewardCapDetailBubblePopulator>& fields);

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override { PopulateReward(); }

private:
    void PopulateReward();

    /// `{0}` is the name of the reward.
    LocalizedString protectedDescriptionFormat{"{0} is protected from drama"};
    /// `{0}` is the name of the reward, and `{1}` the amount that isn't protected.
    LocalizedString overcapDescriptionFormat{"{1} {0} in danger!"};

    RewardType rewardType = RewardType::NONE;
    int rewardId = 0;
    int64_t amount = 0;
    DictionaryRef protectedCapContext;
    AttributeSourceFilter attributeSourceFilter;
};

} // namespace Pellory
