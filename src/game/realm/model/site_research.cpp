/*
 * Finds the attribute research that unlocks a level and opens its view. Resource nodes and PvE
 * targets take the same path: a utility class looks up the first processed requirement of its
 * attribute group, and OpenResearchView shows it. They differ in the group and in the context for
 * the lookup. If no requirement is found, an error is logged and no view opens.
 */
#include "game/realm/model/site_research.h"

#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/common/ui/prerequisites/ui_prerequisite_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/records/world_pve.h"
#include "game/research/model/requirement_prerequisites.h"
#include "game/research/records/attribute.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

void OpenResearchView(const RequirementAttributeProcessed& research) {
    // A missing attribute or style costs only the explanatory text: the name stays empty, so does
    // the reason, and the view still opens. With the name "Speed", the untranslated reason reads
    // "for additional Speed".
    const Ref<AttributeView> attribute = TechTreeStore::Tables().attributes[research.attributeId];
    const std::string name = attribute && attribute->style ? attribute->style->name : "";
    const std::string reason = IsBlank(name) ? "" : Format(LocalizedString("for additional {0}"), name);
    UIPrerequisiteService::DisplayViewForRequirementAsPrerequisite(
        research.requirementId, research.level, RequirementPrerequisiteGroupFactory::GROUP, "", reason);
}

} // namespace

std::optional<RequirementAttributeProcessed>
ResourceNodeUtils::GetResearchForResourceContext(const ValueDictionary& context) {
    return ResearchFromAttributeUtils::GetFirstProcessedRequirementForAttributeGroup(
        PelloryAttributeGroups::GATHERING_NODE_LEVEL_UNLOCK, context);
}

void ResourceNodeUtils::OpenResearchViewForResource(const ResourceNode& node) {
    // The context is empty, so nothing about the node influences which research is found; its id
    // serves only the error message.
    if (const auto research = GetResearchForResourceContext({})) {
        OpenResearchView(*research);
    } else {
        Logging::LogError(
            Format("ResourceNodeUtils - OpenResearchViewForResource - Processed Requirement null for {0}", node.id));
    }
}

std::optional<RequirementAttributeProcessed> WorldPveUtils::GetResearchForPveContext(const ValueDictionary& context) {
    return ResearchFromAttributeUtils::GetFirstProcessedRequirementForAttributeGroup(
        PelloryAttributeGroups::PVE_LEVEL_UNLOCK_ATTRIBUTE_GROUP, context);
}

void WorldPveUtils::OpenResearchViewForPveContext(const WorldPve& pve) {
    // Unlike the resource lookup, this one depends on the target, whose conflict type goes into
    // the context.
    if (const auto research = GetResearchForPveContext(WorldPveExtension::GetConflictTypeContext(pve))) {
        OpenResearchView(*research);
    } else {
        Logging::LogError(
            Format("WorldPveUtils - OpenResearchViewForPveContext - Processed Requirement null for {0}", pve.id));
    }
}

} // namespace Pellory
