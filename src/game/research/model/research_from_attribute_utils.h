#pragma once

#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Pellory {

class AccessibleTechTree;
struct UserRequirement;

struct ResearchAttributeLevel {
    int level = 0;
    /// The length of the longest chain of prerequisites; see `AttributeRequirementHelper`.
    int depth = 0;
};

/// The levels that grant one attribute.
struct ResearchAttributeEntry : Object {
    explicit ResearchAttributeEntry(std::string attributeId) : attributeId(std::move(attributeId)) {}

    std::string attributeId;
    /// Maps requirement ids to the levels that grant the attribute, in table order.
    Dictionary<int, std::vector<ResearchAttributeLevel>> requirementsDict;
};

/// Sorted from the least to the most available.
enum class RequirementAttributeProccessedAvailability {
    TreeLocked,
    PrerequisitesUnmet,
    PrerequisitesMet,
    PrerequisitesMetAndCanAfford,
};

/// A level that would raise an attribute, and how near the player is to it.
struct RequirementAttributeProcessed {
    using Availability = RequirementAttributeProccessedAvailability;

    std::string attributeId;
    int requirementId = 0;
    int level = 0;
    int depth = 0;
    Availability availability = Availability::TreeLocked;
};

/// Finds the research that would raise an attribute group, so that a screen can send the player there.
class ResearchFromAttributeUtils {
public:
    /// Rebuilds the index of attributes and the levels that grant them. Does nothing if the tables are incomplete or
    /// their version hasn't changed. If the new index would be empty, the old one stays.
    static void PopulateAttributeRequirement(const Ref<AccessibleTechTree>& tables);

    /// Logs a warning and returns an empty entry if nothing grants the attribute.
    static Ref<ResearchAttributeEntry> GetAttributeRequirementEntry(const std::string& attributeName);
    static HashSet<Ref<ResearchAttributeEntry>> GetRequirementsForAttributeGroup(const std::string& groupName,
                                                                                 const ValueDictionary& context = {});

    /// Leaves out requirements that are fully researched.
    static std::vector<RequirementAttributeProcessed>
    GetProcessedRequirementsForAttributeGroup(const std::string& groupName, const ValueDictionary& context = {});
    /// The requirement that is the most available to the player. If several are equally available, the one with the
    /// smallest depth.
    static std::optional<RequirementAttributeProcessed>
    GetFirstProcessedRequirementForAttributeGroup(const std::string& groupName, const ValueDictionary& context = {});
    /// Does the same, but considers only researches. Rooms, and perks that are only sold, can grant the attribute group
    /// too.
    static std::optional<RequirementAttributeProcessed>
    GetFirstResearchForAttributeGroup(const std::string& groupName, const ValueDictionary& context = {});

    /// Considers the levels that the player holds and that are going to expire. Null if there is none.
    static Ref<UserRequirement> GetLastExpiringRequirementForAttributeGroup(const std::string& groupName);
};

} // namespace Pellory
