#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct Reward;

/// The level of a requirement that the player holds. Dates are Unix seconds.
struct UserRequirement : Object {
    int requirementId = 0;
    int level = 0;
    int64_t lastUpdated = 0;
    std::optional<int64_t> expiryDate;

    /// Compares the requirement and the level, but not the dates.
    bool operator==(const UserRequirement& other) const {
        return requirementId == other.requirementId && level == other.level;
    }

    static void Describe(Fields<UserRequirement>& fields);
};

/// A running research, which raises a requirement to `level`.
struct Research : Object {
    /// The id of the requirement.
    int researchId = 0;
    int level = 0;
    int64_t startDate = 0;
    int64_t completionDate = 0;
    bool helpRequested = false;
    int rewardedVideoWatchCount = 0;

    static void Describe(Fields<Research>& fields);
};

/// The answer to completing or speeding up a research.
struct ResearchResponsePacket : Object {
    Dictionary<int, Ref<UserRequirement>> userRequirements;
    std::vector<Ref<Reward>> rewards;

    static void Describe(Fields<ResearchResponsePacket>& fields);
};

} // namespace Pellory
