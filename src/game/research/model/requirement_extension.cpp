#include "game/research/model/requirement_extension.h"

#include "foundation/localization/localized_string.h"
#include "game/services/model/reward.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

bool AreMet(const Ref<PrerequisiteSet>& prerequisites) {
    return !prerequisites || prerequisites->AreMet();
}

Dictionary<int, int> ResourceCosts(const RequirementLevel& level) {
    return {{1, level.costRes1}, {2, level.costRes2}, {3, level.costRes3}, {4, level.costRes4}};
}

} // namespace

std::string RequirementExtension::GetName(const Requirement& requirement, int level) {
    if (requirement.levels.Count() < 2)
        return requirement.name;
    return Format(LocalizedString("{0} Lv. {1}"), requirement.name, level);
}

Dictionary<int, Dictionary<std::string, float>>
RequirementExtension::GetLevelAttributeMap(const Requirement& requirement) {
    std::vector<int> numbers = requirement.levels.Keys();
    Sort(numbers);
    Dictionary<int, Dictionary<std::string, float>> attributes;
    for (const int number : numbers)
        attributes.Add(number, requirement.levels.At(number)->attributes);
    return attributes;
}

bool RequirementCategoryExtension::PrerequisitesMet(const Ref<RequirementCategory>& category) {
    return !category || AreMet(category->prerequisites);
}

bool RequirementLevelExtension::PrerequisitesMet(const RequirementLevel& level) {
    return AreMet(level.prerequisites);
}

std::vector<Ref<Reward>> RequirementLevelExtension::GetCostsAsRewardList(const RequirementLevel& level) {
    std::vector<Ref<Reward>> costs;
    for (const auto& [id, amount] : ResourceCosts(level)) {
        if (amount > 0)
            costs.push_back(New<Reward>(RewardType::RESOURCE, id, amount));
    }
    for (const auto& [id, amount] : level.costCounterUnit)
        costs.push_back(New<Reward>(RewardType::ITEM, id, amount));
    return costs;
}

Dictionary<RewardType, Dictionary<int, int>>
RequirementLevelExtension::GetCostsAsRewardDict(const RequirementLevel& level) {
    return {{RewardType::RESOURCE, ResourceCosts(level)}, {RewardType::ITEM, level.costCounterUnit}};
}

} // namespace Pellory
