/*
 * Derives names, costs, research times and prerequisite checks from the requirement tables,
 * without keeping any state. Observation works from the top down: a type passes the callback to
 * its categories and requirements, and a requirement passes it to its levels. Categories and
 * levels both end in the local helpers `AreMet` and `Observe`, which agree on what a missing
 * prerequisite set means. Both cost functions share `ResourceCosts`, and the check of what the
 * player can afford builds on the cost list.
 */
#include "game/research/model/requirement_extension.h"

#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/records/reward.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/research_from_attribute_utils.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/numeric.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

// A missing set counts as met, so a level or category without prerequisites is open from the
// start.
bool AreMet(const Ref<PrerequisiteSet>& prerequisites) {
    return !prerequisites || prerequisites->AreMet();
}

// Without a set, `AreMet` stays true, so there is no change to wait for and the callback isn't
// registered.
void Observe(const Ref<PrerequisiteSet>& prerequisites, const ObserverCallback<>& callback) {
    if (prerequisites)
        PrerequisiteService::ObserveWithPrerequisiteSet(*prerequisites, callback);
}

// Keys are the resource ids 1 to 4. Costs of 0 are kept, and callers filter them if they need to.
// Both cost functions read the resources from here, so a further resource must be added in this
// place.
Dictionary<int, int> ResourceCosts(const RequirementLevel& level) {
    return {{1, level.costRes1}, {2, level.costRes2}, {3, level.costRes3}, {4, level.costRes4}};
}

} // namespace

Ref<RequirementCategory> RequirementExtension::GetCategory(const Requirement& requirement) {
    return RequirementTechTreeUtils::GetRequirementCategory(requirement.category, requirement.type);
}

std::string RequirementExtension::GetName(const Requirement& requirement, int level) {
    // The number of levels decides, not `level`. With three levels, "Forge" at level 2 becomes
    // "Forge Lv. 2" in the untranslated format; with one level, or none, it stays "Forge".
    if (requirement.levels.Count() < 2)
        return requirement.name;
    return Format(LocalizedString("{0} Lv. {1}"), requirement.name, level);
}

Dictionary<int, Dictionary<std::string, float>>
RequirementExtension::GetLevelAttributeMap(const Requirement& requirement) {
    std::vector<int> numbers = requirement.levels.Keys();
    // The dictionary keeps this order, in which views list the levels.
    Sort(numbers);
    // Levels whose record is null are left out, so the result can have fewer entries than
    // `levels`.
    Dictionary<int, Dictionary<std::string, float>> attributes;
    for (const int number : numbers) {
        if (const Ref<RequirementLevel>& level = requirement.levels.At(number))
            attributes.Add(number, level->attributes);
    }
    return attributes;
}

HashSet<int> RequirementExtension::GetRequirementIdsGrantingAttributeGroup(const std::string& groupName,
                                                                           const DictionaryRef& context) {
    // Several entries can name the same requirement. The set keeps each id once.
    HashSet<int> ids;
    for (const auto& entry : ResearchFromAttributeUtils::GetRequirementsForAttributeGroup(groupName, context))
        ids.AddAll(entry->requirementsDict.Keys());
    return ids;
}

void RequirementExtension::ObservePrerequisites(const Requirement& requirement, const ObserverCallback<>& callback) {
    for (const auto& [number, level] : requirement.levels)
        RequirementLevelExtension::ObservePrerequisites(*level, callback);
}

bool RequirementCategoryExtension::PrerequisitesMet(const Ref<RequirementCategory>& category) {
    return !category || AreMet(category->prerequisites);
}

void RequirementCategoryExtension::ObservePrerequisites(const RequirementCategory& category,
                                                        const ObserverCallback<>& callback) {
    Observe(category.prerequisites, callback);
}

bool RequirementLevelExtension::PrerequisitesMet(const RequirementLevel& level) {
    return AreMet(level.prerequisites);
}

// Checks the prerequisites first, so the cost list is built only for levels whose prerequisites
// are met.
bool RequirementLevelExtension::PrerequisitesMetAndCanAfford(const RequirementLevel& level) {
    return PrerequisitesMet(level) && ICloneableRewardExtensions::CanAfford(GetCostsAsRewardList(level));
}

void RequirementLevelExtension::ObservePrerequisites(const RequirementLevel& level,
                                                     const ObserverCallback<>& callback) {
    Observe(level.prerequisites, callback);
}

// For example, `costRes1` = 500, `costRes2` = 0 and `costCounterUnit` = {7: 3}, with no other
// costs, give two rewards: 500 of resource 1, then 3 of item 7. Only the resources are filtered by
// amount; items are listed as they stand in the table.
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

int RequirementLevelExtension::GetComputedResearchTime(const RequirementLevel& level, const Requirement& requirement) {
    // The context tells the query which research this is, so that attributes limited to one
    // category or one research can be matched.
    const DictionaryRef context{{"research_category_id", requirement.category}, {"research_id", requirement.id}};
    // The query works in `float`, which holds whole seconds exactly up to 16,777,216, about 194
    // days. Longer times can be rounded. A plain cast of a float beyond the range of `int` would
    // be undefined, hence `SaturatingCast`.
    return SaturatingCast<int>(AttributeService::Query(PelloryAttributeGroups::RESEARCH_TIME,
                                                       static_cast<float>(level.researchTime), context,
                                                       &AttributeSourceUtils::IsGlobalSource));
}

// Whether another timer of this type can start. For buildings, this is true no matter how many constructions are
// running.
bool RequirementTypeExtension::IsTimerAvailable(RequirementType type) {
    if (type == RequirementType::RESEARCH)
        return TimerTrackingController::Instance().IsTrackerAvailable(TimerType::RESEARCH);
    if (type == RequirementType::BUILDING)
        return TimerTrackingController::Instance().IsTrackerAvailable(TimerType::CONSTRUCTION);
    Logging::LogWarning("IsTimerAvailable not configured for {0}. Returning default value of true.", type);
    return true;
}

// The callback has no arguments and is shared by everything observed here, so it can't tell what
// changed. The observer has to work out its whole state again.
void RequirementTypeExtension::ObservePrerequisites(RequirementType type, const ObserverCallback<>& callback) {
    // Categories have prerequisites of their own, which the checks on levels don't cover, so they
    // are observed separately.
    for (const auto& [number, category] : RequirementTechTreeUtils::GetRequirementCategoriesByType(type))
        RequirementCategoryExtension::ObservePrerequisites(*category, callback);
    for (const auto& [id, requirement] : RequirementTechTreeUtils::GetRequirementsByType(type))
        RequirementExtension::ObservePrerequisites(*requirement, callback);
}

} // namespace Pellory
