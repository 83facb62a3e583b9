#pragma once

#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Pellory {

class AccessibleTechTree;
struct UserRequirement;

struct ResearchAttributeLevel {
    int level = 0;
    /// The longest chain of research below it.
    int depth = 0;
};

/// The levels that grant one attribute.
struct ResearchAttributeEntry : Object {
    explicit ResearchAttributeEntry(std::string attributeId) : attributeId(std::move(attributeId)) {}

    std::string attributeId;
    /// By requirement id, in table order.
    Dictionary<int, std::vector<ResearchAttributeLevel>> requirementsDict;
};

/// Higher is better.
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
    /// Rebuilds the index from complete tables of another version. An empty result leaves the old one.
    static void PopulateAttributeRequirement(const Ref<AccessibleTechTree>& tables);

    /// An empty one, with a warning, when nothing grants the attribute.
    static Ref<ResearchAttributeEntry> GetAttributeRequirementEntry(const std::string& attributeName);
    static HashSet<Ref<ResearchAttributeEntry>> GetRequirementsForAttributeGroup(const std::string& groupName,
                                                                                 const ValueDictionary& context = {});

    /// Leaves out what is fully researched.
    static std::vector<RequirementAttributeProcessed>
    GetProcessedRequirementsForAttributeGroup(const std::string& groupName, const ValueDictionary& context = {});
    /// The most available of them, and then the shallowest.
    static std::optional<RequirementAttributeProcessed>
    GetFirstProcessedRequirementForAttributeGroup(const std::string& groupName, const ValueDictionary& context = {});
    /// The same of researches alone. Rooms, and what is only sold, may grant the group too.
    static std::optional<RequirementAttributeProcessed>
    GetFirstResearchForAttributeGroup(const std::string& groupName, const ValueDictionary& context = {});

    /// Among the held levels that have yet to expire; null without one.
    static Ref<UserRequirement> GetLastExpiringRequirementForAttributeGroup(const std::string& groupName);
};

} // namespace Pellory
