#include "game/research/model/requirement_tech_tree_utils.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "game/research/model/user_requirement_extension.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

template <class Member>
Dictionary<int, Ref<Requirement>> RequirementsWith(Member Requirement::* member, Member wanted) {
    Dictionary<int, Ref<Requirement>> found;
    if (const AccessibleTechTree* tables = TechTreeStore::TryTables()) {
        for (const auto& [id, requirement] : tables->requirements) {
            if (IsInUse(requirement) && (*requirement).*member == wanted)
                found.Add(id, requirement);
        }
    }
    return found;
}

const std::vector<Ref<RequirementCategory>>& Categories() {
    static const std::vector<Ref<RequirementCategory>> none;
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->requirementCategories.Entries() : none;
}

} // namespace

Ref<Requirement> RequirementTechTreeUtils::GetRequirement(int64_t id) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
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
        if (each && each->category == category && (!type || each->type == type))
            return each;
    }
    return nullptr;
}

Dictionary<int, Ref<RequirementCategory>>
RequirementTechTreeUtils::GetRequirementCategoriesByType(RequirementType type) {
    Dictionary<int, Ref<RequirementCategory>> found;
    for (const Ref<RequirementCategory>& each : Categories()) {
        if (each && each->type == type)
            found.Set(each->category, each);
    }
    return found;
}

std::vector<Ref<Requirement>> RequirementTechTreeUtils::GetRecommendedRequirements(RequirementType type,
                                                                                   int requirementCount) {
    std::vector<Ref<Requirement>> startable;
    Dictionary<int, int> times;
    for (const auto& [id, requirement] : GetRequirementsByType(type)) {
        if ((times[requirement->id] = GetResearchTime(*requirement)) != NEVER)
            startable.push_back(requirement);
    }
    SortBy(startable, [&](const Ref<Requirement>& requirement) { return times.At(requirement->id); });
    startable.resize(std::clamp<ptrdiff_t>(requirementCount, 0, std::ssize(startable)));
    return startable;
}

int RequirementTechTreeUtils::GetResearchTime(const Requirement& requirement) {
    const Ref<UserRequirement> held = RequirementUserDataUtils::GetUserRequirementSafe(requirement.id);
    if (!requirement.active || !UserRequirementExtension::CanStartUpgrade(*held, false))
        return NEVER;
    const Ref<RequirementLevel> next = UserRequirementExtension::GetNextRequirementLevel(*held);
    return RequirementLevelExtension::GetComputedResearchTime(*next, requirement);
}

} // namespace Pellory
