#pragma once

#include "game/research/records/requirement.h"
#include "game/research/records/user_requirement.h"

namespace Pellory {

/// Values derived from the player's record of a requirement. Functions that return a record return null if the tables
/// or the store lack it.
class UserRequirementExtension {
public:
    static Ref<Requirement> GetRequirement(const UserRequirement& userRequirement);
    static Ref<RequirementLevel> GetCurrentRequirementLevel(const UserRequirement& userRequirement);
    /// Returns the level after the current one. Null if the player holds the highest level.
    static Ref<RequirementLevel> GetNextRequirementLevel(const UserRequirement& userRequirement);

    static bool NotExpired(const UserRequirement& userRequirement);
    /// Whether the level has an expiry date that is in the future.
    static bool CanExpire(const UserRequirement& userRequirement);

    /// Whether the prerequisites of the requirement's category or of its next level are unmet.
    static bool IsLocked(const UserRequirement& userRequirement);
    /// Whether the next level can be started. This needs a free research slot, whatever the requirement's type. With
    /// `includeCost`, the player must also be able to pay.
    static bool CanStartUpgrade(const UserRequirement& userRequirement, bool includeCost);
};

class ResearchExtension {
public:
    static Ref<Requirement> GetRequirement(const Research& research);
    static Ref<UserRequirement> GetUserRequirement(const Research& research);
};

} // namespace Pellory
