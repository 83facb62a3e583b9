/*
 * Answers questions about the player's requirements and running researches by combining their
 * records with the tables, the store and the server's time. The lookups build on each other: the
 * requirement leads to its next level, the next level decides whether the requirement is locked,
 * and both feed the check for starting an upgrade. Nothing is cached, so each answer reflects the
 * state at the time of the call.
 */
#include "game/research/model/user_requirement_extension.h"

#include "game/core/stores/time_sync_store.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/requirement_user_data_utils.h"

namespace Pellory {

Ref<Requirement> UserRequirementExtension::GetRequirement(const UserRequirement& userRequirement) {
    return RequirementTechTreeUtils::GetRequirement(userRequirement.requirementId);
}

Ref<RequirementLevel> UserRequirementExtension::GetCurrentRequirementLevel(const UserRequirement& userRequirement) {
    const Ref<Requirement> requirement = GetRequirement(userRequirement);
    return requirement ? requirement->levels.Get(userRequirement.level) : nullptr;
}

// At level 3 of 5 this looks up level 4, and at level 5 it returns null. A requirement that the
// tables don't contain gives null too, so null alone doesn't prove that the highest level is
// reached.
Ref<RequirementLevel> UserRequirementExtension::GetNextRequirementLevel(const UserRequirement& userRequirement) {
    const Ref<Requirement> requirement = GetRequirement(userRequirement);
    return requirement && userRequirement.level < requirement->maxLevel
               ? requirement->levels.Get(userRequirement.level + 1)
               : nullptr;
}

// The missing date must be tested first, because `CanExpire` is false both for a level without a
// date and for one that has run out.
bool UserRequirementExtension::NotExpired(const UserRequirement& userRequirement) {
    // `CanExpire` returns true only until the expiry date.
    return !userRequirement.expiryDate || CanExpire(userRequirement);
}

bool UserRequirementExtension::CanExpire(const UserRequirement& userRequirement) {
    // The comparison is strict: with an expiry date of 1,000, the result is true at 999 and false
    // at 1,000.
    return userRequirement.expiryDate &&
           TimeSyncStore::Instance().CurrentServerTimestamp() < *userRequirement.expiryDate;
}

// False doesn't mean that an upgrade is possible. If the requirement isn't in the tables, or the
// highest level is reached in an open category, there is no next level to check and the result is
// false.
bool UserRequirementExtension::IsLocked(const UserRequirement& userRequirement) {
    const Ref<Requirement> requirement = GetRequirement(userRequirement);
    if (requirement && !RequirementCategoryExtension::PrerequisitesMet(RequirementExtension::GetCategory(*requirement)))
        return true;
    const Ref<RequirementLevel> nextLevel = GetNextRequirementLevel(userRequirement);
    return nextLevel && !RequirementLevelExtension::PrerequisitesMet(*nextLevel);
}

bool UserRequirementExtension::CanStartUpgrade(const UserRequirement& userRequirement, bool includeCost) {
    const Ref<RequirementLevel> nextLevel = GetNextRequirementLevel(userRequirement);
    // The null check has to stay first, since `nextLevel` is dereferenced at the end. Running
    // researches are keyed by requirement id, so a requirement that is already being upgraded
    // can't be started a second time.
    return nextLevel && RequirementUserDataUtils::IsResearchSlotAvailable() &&
           !RequirementStore::Instance().researches.Contains(userRequirement.requirementId) &&
           !IsLocked(userRequirement) &&
           (!includeCost || RequirementLevelExtension::PrerequisitesMetAndCanAfford(*nextLevel));
}

Ref<Requirement> ResearchExtension::GetRequirement(const Research& research) {
    return RequirementTechTreeUtils::GetRequirement(research.researchId);
}

// A research's id is also the id of its requirement, so it serves as the key in the store as well
// as in the tables.
Ref<UserRequirement> ResearchExtension::GetUserRequirement(const Research& research) {
    return RequirementStore::Instance().userRequirements.Get(research.researchId);
}

} // namespace Pellory
