/*
 * Ties names to members for reward levels, their texts and their groups, and defines the order of
 * the levels. A group lists its levels by number, whereas a level holds references to its rewards.
 */
#include "game/events/records/competition_reward.h"

#include "game/common/records/reward.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

namespace Pellory {

void CompetitionRewardProperties::Describe(Fields<CompetitionRewardProperties>& fields) {
    fields.Add("title", &CompetitionRewardProperties::title)
        .Add("subtitle", &CompetitionRewardProperties::subtitle)
        .Add("icon", &CompetitionRewardProperties::icon);
}

int CompetitionReward::CompareTo(const CompetitionReward& other) const {
    // Only this object's type is checked, so compare levels of one type. Two rank levels with
    // equal `thresholdMin` count as equal, whatever their `thresholdMax`.
    if (thresholdType == ThresholdType::RANK || thresholdMin != other.thresholdMin)
        return Compare(thresholdMin, other.thresholdMin);
    // The arguments are swapped to put the higher maximum first: with maxima 500 and 300, the one
    // with 500 leads. An empty maximum counts as 0.
    return Compare(other.thresholdMax.value_or(0), thresholdMax.value_or(0));
}

void CompetitionReward::Describe(Fields<CompetitionReward>& fields) {
    fields.Add("class_id", &CompetitionReward::classId)
        .Add("level", &CompetitionReward::level)
        .Add("threshold_type", &CompetitionReward::thresholdType)
        .Add("threshold_min", &CompetitionReward::thresholdMin)
        .Add("threshold_max", &CompetitionReward::thresholdMax)
        .Add("collectable_mode", &CompetitionReward::collectableMode)
        .Add("properties", &CompetitionReward::properties)
        .Add("rewards", &CompetitionReward::rewards);
}

void CompetitionRewardGroup::Describe(Fields<CompetitionRewardGroup>& fields) {
    fields.Add("id", &CompetitionRewardGroup::id)
        .Add("name", &CompetitionRewardGroup::name)
        .Add("description", &CompetitionRewardGroup::description)
        .Add("banner_asset", &CompetitionRewardGroup::bannerAsset)
        .Add("progress_bar_asset", &CompetitionRewardGroup::progressBarAsset)
        .Add("levels", &CompetitionRewardGroup::levels);
}

} // namespace Pellory
