#include "game/research/model/research_from_attribute_utils.h"

#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/research/model/attribute_requirement_helper.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/user_requirement_extension.h"
#include "game/research/records/attribute.h"

namespace Pellory {
namespace {

using Availability = RequirementAttributeProccessedAvailability;
using RequirementsByAttribute = Dictionary<std::string, Ref<ResearchAttributeEntry>>;

/// Says for each attribute which requirements raise it. The versions are those of the tables from which it was made.
struct AttributeIndex {
    int version = -1;
    int dataModelVersion = -1;
    RequirementsByAttribute requirementsByAttribute;
};

AttributeIndex attributeIndex;
const ResetOnRestart resetAttributeIndex([] { attributeIndex = {}; });

/// Adds the requirement to the entries of all attributes that its levels raise. `depthCalculator` calculates the length
/// of the longest chain of prerequisites before each level.
void AddRequirement(RequirementsByAttribute& entries, int requirementId, const Requirement& requirement,
                    AttributeRequirementHelper& depthCalculator) {
    depthCalculator.ProcessDepthsForRequirement(requirementId);
    for (const auto& [levelNumber, level] : requirement.levels) {
        for (const auto& [attributeName, value] : level->attributes) {
            Ref<ResearchAttributeEntry>& entry = entries[attributeName];
            if (!entry)
                entry = New<ResearchAttributeEntry>(attributeName);
            entry->requirementsDict[requirementId].push_back(
                {levelNumber, depthCalculator.GetDepth(requirementId, levelNumber)});
        }
    }
}

RequirementsByAttribute FindRequirementsByAttribute(const Dictionary<int, Ref<Requirement>>& requirements) {
    // For each level, the entries also say how long the longest chain of prerequisites before it is.
    AttributeRequirementHelper depthCalculator(requirements);
    RequirementsByAttribute entries;
    for (const auto& [id, requirement] : requirements) {
        if (!requirement)
            Logging::LogError("OnUpdateTechTree - Requirement[{0}] - Has null entry", id);
        else if (requirement->active && AttributeRequirementHelper::ShouldIncludeRequirementType(requirement->type))
            AddRequirement(entries, id, *requirement, depthCalculator);
    }
    return entries;
}

Availability AvailabilityOf(const Ref<RequirementLevel>& level) {
    if (!level || !RequirementLevelExtension::PrerequisitesMet(*level))
        return Availability::PrerequisitesUnmet;
    return RequirementLevelExtension::PrerequisitesMetAndCanAfford(*level) ? Availability::PrerequisitesMetAndCanAfford
                                                                           : Availability::PrerequisitesMet;
}

/// Chooses the last of the requirement's levels that raise the attribute. Also finds out whether the prerequisites of
/// this level are met, and whether the player can pay for it. If the player has already reached this level, the result
/// has the level 0, or is null if the requirement is at its highest level. While the requirement's category is locked,
/// chooses the first of these levels instead.
std::optional<RequirementAttributeProcessed>
ChooseLevelToResearch(const std::string& attributeId, int requirementId,
                      const std::vector<ResearchAttributeLevel>& grantingLevels) {
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(requirementId);
    if (!requirement)
        return std::nullopt;
    if (!RequirementCategoryExtension::PrerequisitesMet(RequirementExtension::GetCategory(*requirement)))
        return RequirementAttributeProcessed{.attributeId = attributeId,
                                             .requirementId = requirementId,
                                             .level = grantingLevels.front().level,
                                             .depth = grantingLevels.front().depth,
                                             .availability = Availability::TreeLocked};

    const Ref<UserRequirement> userRequirement = RequirementStore::Instance().userRequirements.Get(requirementId);
    if (userRequirement && userRequirement->level == requirement->maxLevel)
        return std::nullopt;
    // The levels are in the order of the table, so this finds the last one that the player hasn't reached.
    const auto lastUnreachedLevel =
        std::find_if(grantingLevels.rbegin(), grantingLevels.rend(), [&](ResearchAttributeLevel granting) {
            return !userRequirement || granting.level > userRequirement->level;
        });
    // If the remaining levels of the requirement don't grant the attribute, returns the level 0.
    const bool hasReachedAll = lastUnreachedLevel == grantingLevels.rend();
    if (hasReachedAll)
        return RequirementAttributeProcessed{.attributeId = attributeId, .requirementId = requirementId, .level = 0};
    return RequirementAttributeProcessed{.attributeId = attributeId,
                                         .requirementId = requirementId,
                                         .level = lastUnreachedLevel->level,
                                         .depth = lastUnreachedLevel->depth,
                                         .availability =
                                             AvailabilityOf(requirement->levels.Get(lastUnreachedLevel->level))};
}

/// Returns the result with the best availability. If several are equal, returns the one with the shortest chain of
/// prerequisites.
std::optional<RequirementAttributeProcessed> EasiestToStart(const std::vector<RequirementAttributeProcessed>& results) {
    if (results.empty())
        return std::nullopt;
    return std::ranges::max(results, {},
                            [](const auto& result) { return std::pair(result.availability, -result.depth); });
}

} // namespace

void ResearchFromAttributeUtils::PopulateAttributeRequirement(const Ref<AccessibleTechTree>& tables) {
    if (!tables || tables->IsPartial())
        return;
    const bool isUpToDate =
        tables->Version() == attributeIndex.version && tables->DataModelVersion() == attributeIndex.dataModelVersion;
    if (isUpToDate)
        return;
    // Finds out which requirements raise each attribute.
    RequirementsByAttribute entries = FindRequirementsByAttribute(tables->requirements.Entries());
    if (entries.IsEmpty())
        Logging::LogError("OnUpdateTechTree - Tree processing resulted in empty entries");
    else
        attributeIndex = {tables->Version(), tables->DataModelVersion(), std::move(entries)};
}

Ref<ResearchAttributeEntry> ResearchFromAttributeUtils::GetAttributeRequirementEntry(const std::string& attributeName) {
    if (const Ref<ResearchAttributeEntry> entry = attributeIndex.requirementsByAttribute.Get(attributeName))
        return entry;
    Logging::LogWarning("GetRequirementsForAttribute - Attribute[{0}] - Has null entry", attributeName);
    return New<ResearchAttributeEntry>(attributeName);
}

HashSet<Ref<ResearchAttributeEntry>>
ResearchFromAttributeUtils::GetRequirementsForAttributeGroup(const std::string& groupName,
                                                             const DictionaryRef& context) {
    HashSet<Ref<ResearchAttributeEntry>> entries;
    // Each rule names an attribute that changes the value of the group. The attribute's entry lists the requirements
    // that raise it.
    AttributeTechTreeUtils::ForEachActiveRule(
        groupName, [&](const std::string&, const Ref<AttributeView>& attribute, const AttributeGroup& rule) {
            if (AttributeService::ContextMatchRule(rule, attribute, context))
                entries.Add(GetAttributeRequirementEntry(rule.attributeName));
        });
    return entries;
}

std::vector<RequirementAttributeProcessed>
ResearchFromAttributeUtils::GetProcessedRequirementsForAttributeGroup(const std::string& groupName,
                                                                      const DictionaryRef& context) {
    std::vector<RequirementAttributeProcessed> levelsToResearch;
    for (const Ref<ResearchAttributeEntry>& entry : GetRequirementsForAttributeGroup(groupName, context)) {
        for (const auto& [id, levels] : entry->requirementsDict) {
            if (const auto levelToResearch = ChooseLevelToResearch(entry->attributeId, id, levels))
                levelsToResearch.push_back(*levelToResearch);
        }
    }
    return levelsToResearch;
}

std::optional<RequirementAttributeProcessed>
ResearchFromAttributeUtils::GetFirstProcessedRequirementForAttributeGroup(const std::string& groupName,
                                                                          const DictionaryRef& context) {
    return EasiestToStart(GetProcessedRequirementsForAttributeGroup(groupName, context));
}

std::optional<RequirementAttributeProcessed>
ResearchFromAttributeUtils::GetFirstResearchForAttributeGroup(const std::string& groupName,
                                                              const DictionaryRef& context) {
    // Each result is a requirement, such as a research or a perk, that raises an attribute of the group.
    auto results = GetProcessedRequirementsForAttributeGroup(groupName, context);
    std::erase_if(results, [](const RequirementAttributeProcessed& result) {
        return RequirementTechTreeUtils::GetRequirement(result.requirementId)->type != RequirementType::RESEARCH;
    });
    return EasiestToStart(results);
}

Ref<UserRequirement>
ResearchFromAttributeUtils::GetLastExpiringRequirementForAttributeGroup(const std::string& groupName) {
    Ref<UserRequirement> lastExpiringRequirement;
    for (const int id : RequirementExtension::GetRequirementIdsGrantingAttributeGroup(groupName)) {
        const Ref<UserRequirement> userRequirement = RequirementStore::Instance().userRequirements.Get(id);
        if (userRequirement && UserRequirementExtension::CanExpire(*userRequirement) &&
            (!lastExpiringRequirement || userRequirement->expiryDate > lastExpiringRequirement->expiryDate))
            lastExpiringRequirement = userRequirement;
    }
    return lastExpiringRequirement;
}

} // namespace Pellory
