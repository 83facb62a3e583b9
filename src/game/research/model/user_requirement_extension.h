#pragma once

#include "game/research/records/requirement.h"
#include "game/research/records/user_requirement.h"

namespace Pellory {

/// What the tables or the store lack is null.
class UserRequirementExtension {
public:
    static Ref<Requirement> GetRequirement(const UserRequirement& held);
    static Ref<RequirementLevel> GetCurrentRequirementLevel(const UserRequirement& held);
    /// Null at the highest level.
    static Ref<RequirementLevel> GetNextRequirementLevel(const UserRequirement& held);

    static bool NotExpired(const UserRequirement& held);
    /// Whether it has an expiry that is still to come.
    static bool CanExpire(const UserRequirement& held);

    /// Whether the prerequisites of its category or of its next level are unmet.
    static bool IsLocked(const UserRequirement& held);
    /// Whatever its type, it needs a free research slot.
    static bool CanStartUpgrade(const UserRequirement& held, bool includeCost);
};

class ResearchExtension {
public:
    static Ref<Requirement> GetRequirement(const Research& research);
    static Ref<UserRequirement> GetUserRequirement(const Research& research);
};

} // namespace Pellory
