#include "game/research/model/user_requirement_extension.h"

#include "game/core/stores/time_sync_store.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/requirement_user_data_utils.h"

namespace Pellory {

Ref<Requirement> UserRequirementExtension::GetRequirement(const UserRequirement& held) {
    return RequirementTechTreeUtils::GetRequirement(held.requirementId);
}

Ref<RequirementLevel> UserRequirementExtension::GetCurrentRequirementLevel(const UserRequirement& held) {
    const Ref<Requirement> requirement = GetRequirement(held);
    return requirement ? requirement->levels.Get(held.level) : nullptr;
}

Ref<RequirementLevel> UserRequirementExtension::GetNextRequirementLevel(const UserRequirement& held) {
    const Ref<Requirement> requirement = GetRequirement(held);
    return requirement && held.level < requirement->maxLevel ? requirement->levels.Get(held.level + 1) : nullptr;
}

bool UserRequirementExtension::NotExpired(const UserRequirement& held) {
    return !held.expiryDate || CanExpire(held);
}

bool UserRequirementExtension::CanExpire(const UserRequirement& held) {
    return held.expiryDate && TimeSyncStore::Instance().CurrentServerTimestamp() < *held.expiryDate;
}

bool UserRequirementExtension::IsLocked(const UserRequirement& held) {
    const Ref<Requirement> requirement = GetRequirement(held);
    if (requirement && !RequirementCategoryExtension::PrerequisitesMet(RequirementExtension::GetCategory(*requirement)))
        return true;
    const Ref<RequirementLevel> next = GetNextRequirementLevel(held);
    return next && !RequirementLevelExtension::PrerequisitesMet(*next);
}

bool UserRequirementExtension::CanStartUpgrade(const UserRequirement& held, bool includeCost) {
    const Ref<RequirementLevel> next = GetNextRequirementLevel(held);
    return next && RequirementUserDataUtils::IsResearchSlotAvailable() &&
           !RequirementStore::Instance().researches.Contains(held.requirementId) && !IsLocked(held) &&
           (!includeCost || RequirementLevelExtension::PrerequisitesMetAndCanAfford(*next));
}

Ref<Requirement> ResearchExtension::GetRequirement(const Research& research) {
    return RequirementTechTreeUtils::GetRequirement(research.researchId);
}

Ref<UserRequirement> ResearchExtension::GetUserRequirement(const Research& research) {
    return RequirementStore::Instance().userRequirements.Get(research.researchId);
}

} // namespace Pellory
