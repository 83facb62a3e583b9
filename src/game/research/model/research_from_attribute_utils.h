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

/// Lists the requirements, such as researches, that raise one attribute, and the levels at which they raise it.
struct ResearchAttributeEntry : Object {
    explicit ResearchAttributeEntry(std::string attributeId) : attributeId(std::move(attributeId)) {}

    std::string attributeId;
    /// Maps the id of each requirement to its levels that grant the attribute, in the order of the table.
    Dictionary<int, std::vector<ResearchAttributeLevel>> requirementsDict;
};

/// How far the player is from starting a certain level of a requirement. The values are sorted from the farthest to the
/// nearest.
enum class RequirementAttributeProccessedAvailability {
    TreeLocked,
    PrerequisitesUnmet,
    PrerequisitesMet,
    PrerequisitesMetAndCanAfford,
};

/// A level of a research or another requirement that would raise an attribute, and how far the player is from starting
/// it.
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

    /// Returns the requirements, such as researches, that raise the attribute, and the levels at which they raise it.
    /// If there are none, logs a warning and returns an empty entry.
    static Ref<ResearchAttributeEntry> GetAttributeRequirementEntry(const std::string& attributeName);
    static HashSet<Ref<ResearchAttributeEntry>> GetRequirementsForAttributeGroup(const std::string& groupName,
                                                                                 const DictionaryRef& context = {});

    /// Returns the requirements, such as researches, that raise the attribute group and aren't fully researched yet.
    /// Each result contains the last level that raises the group, or 0 if the player has already reached this level.
    /// While the requirement's category is locked, it contains the first such level instead.
    static std::vector<RequirementAttributeProcessed>
    GetProcessedRequirementsForAttributeGroup(const std::string& groupName, const DictionaryRef& context = {});
    /// Returns the requirement that raises the attribute group and that the player can start soonest. If several are
    /// equally available, returns the one with the shortest chain of prerequisites.
    static std::optional<RequirementAttributeProcessed>
    GetFirstProcessedRequirementForAttributeGroup(const std::string& groupName, const DictionaryRef& context = {});
    /// Like `GetFirstProcessedRequirementForAttributeGroup`, but considers only researches. Other requirements, such as
    /// rooms and perks, can raise the attribute group too.
    static std::optional<RequirementAttributeProcessed>
    GetFirstResearchForAttributeGroup(const std::string& groupName, const DictionaryRef& context = {});

    /// Some of the player's requirements, such as perks, expire. Returns the one that raises the attribute group and
    /// expires last. Null if there is none.
    static Ref<UserRequirement> GetLastExpiringRequirementForAttributeGroup(const std::string& groupName);
};

} // namespace Pellory
