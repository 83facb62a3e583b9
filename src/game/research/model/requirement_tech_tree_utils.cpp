/*
 * Looks up requirements and categories in the tech tree tables, and ranks requirements by how long
 * their next level takes. The lookups ask the store for the tables on every call and return null
 * or an empty result while there are none, so callers need no loading check of their own. The
 * ranking starts from the filter by type and combines each row with the player's record, so its
 * result changes with the player's progress.
 */
#include "game/research/model/requirement_tech_tree_utils.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/research/model/user_requirement_extension.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

template <class Member>
Dictionary<int, Ref<Requirement>> RequirementsWith(Member Requirement::* member, Member requiredValue) {
    Dictionary<int, Ref<Requirement>> matches;
    if (const AccessibleTechTree* tables = TechTreeStore::TryTables()) {
        for (const auto& [id, requirement] : tables->requirements) {
            // The row test has to stay in front, because `&&` then skips the member access for
            // rows that it rejects.
            if (IsActiveRow(requirement) && (*requirement).*member == requiredValue)
                matches.Add(id, requirement);
        }
    }
    return matches;
}

const std::vector<Ref<RequirementCategory>>& Categories() {
    // The empty list is static because the function returns a reference, which must outlive the
    // call.
    static const std::vector<Ref<RequirementCategory>> none;
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->requirementCategories.Entries() : none;
}

} // namespace

Ref<Requirement> RequirementTechTreeUtils::GetRequirement(int64_t id) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    // The table has int keys. Without the range check the cast would wrap, and the id 4294967297
    // would find requirement 1.
    return tables && std::in_range<int>(id) ? tables->requirements[static_cast<int>(id)] : nullptr;
}

Dictionary<int, Ref<Requirement>> RequirementTechTreeUtils::GetRequirementsByCategory(int category) {
    return RequirementsWith(&Requirement::category, category);
}

Dictionary<int, Ref<Requirement>> RequirementTechTreeUtils::GetRequirementsByType(RequirementType type) {
    return RequirementsWith(&Requirement::type, type);
}

Ref<RequirementCategory> RequirementTechTreeUtils::GetRequirementCategory(int category,
                                                                          std::optional<RequirementType> type) {
    for (const Ref<RequirementCategory>& each : Categories()) {
        // Null rows are skipped. An unset type matches every row with the number.
        if (each && each->category == category && (!type || each->type == type))
            return each;
    }
    return nullptr;
}

Dictionary<int, Ref<RequirementCategory>>
RequirementTechTreeUtils::GetRequirementCategoriesByType(RequirementType type) {
    Dictionary<int, Ref<RequirementCategory>> matches;
    for (const Ref<RequirementCategory>& category : Categories()) {
        if (!category || category->type != type)
            continue;
        const int categoryId = category->category;
        matches.Set(categoryId, category);
    }
    return matches;
}

std::vector<Ref<Requirement>> RequirementTechTreeUtils::GetRecommendedRequirements(RequirementType type,
                                                                                   int requirementCount) {
    std::vector<Ref<Requirement>> startableRequirements;
    Dictionary<int, int> researchTimes;
    for (const auto& [id, requirement] : GetRequirementsByType(type)) {
        const int researchTime = GetResearchTime(*requirement);
        // Each time is calculated once and kept, so that sorting doesn't query the player's record
        // again for each comparison.
        researchTimes[requirement->id] = researchTime;
        if (researchTime != CANNOT_START)
            startableRequirements.push_back(requirement);
    }
    // Recommends what takes the least time.
    SortBy(startableRequirements,
           [&](const Ref<Requirement>& requirement) { return researchTimes.At(requirement->id); });
    // With 5 startable requirements, a count of 3 keeps 3, 8 keeps 5 and -1 keeps none. Without
    // the upper limit, `resize` would append null entries.
    startableRequirements.resize(std::clamp<ptrdiff_t>(requirementCount, 0, std::ssize(startableRequirements)));
    return startableRequirements;
}

int RequirementTechTreeUtils::GetResearchTime(const Requirement& requirement) {
    const Ref<UserRequirement> userRequirement = RequirementUserDataUtils::GetUserRequirementSafe(requirement.id);
    // Callers can pass a withdrawn requirement, so `active` is tested here too. The next level is
    // read only after this check has passed, so keep the order.
    if (!requirement.active || !UserRequirementExtension::CanStartUpgrade(*userRequirement, /*includeCost=*/false))
        return CANNOT_START;
    const Ref<RequirementLevel> next = UserRequirementExtension::GetNextRequirementLevel(*userRequirement);
    return RequirementLevelExtension::GetComputedResearchTime(*next, requirement);
}

} // namespace Pellory
