/*
 * Binds the definitions of jobs, and the jobs placed in the city, to their names in the data. An
 * instance only carries the id of its definition, so level, texts and rates are reached through
 * `GetResourceNode`, which looks them up in the tables. The header merely declares the types that
 * a packet refers to, and their full definitions are included here.
 */
#include "game/realm/records/resource_node.h"

#include "game/common/attributes/attribute_service.h"
#include "game/common/records/reward_description.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/realm/records/resource_gathering.h"
#include "game/realm/records/world_state_packet.h"
#include "runtime/fields.h"

namespace Pellory {

void ResourceNode::Describe(Fields<ResourceNode>& fields) {
    // `load_per_reward` is kept as it arrives, multiplied by `INTERNAL_SCALE`. Code that needs the
    // true value has to use `GetLoadPerReward`, which turns 250 into 2.5.
    fields.Add("id", &ResourceNode::id)
        .Add("name", &ResourceNode::name)
        .Add("description", &ResourceNode::description)
        .Add("displayed_asset", &ResourceNode::displayedAsset)
        .Add("displayed_preview_banner_asset", &ResourceNode::displayedPreviewBannerAsset)
        .Add("displayed_result_banner_asset", &ResourceNode::displayedResultBannerAsset)
        .Add("level", &ResourceNode::level)
        .Add("scope", &ResourceNode::scope)
        .Add("biome_id", &ResourceNode::biomeId)
        .Add("reward_type", &ResourceNode::rewardType)
        .Add("reward_id", &ResourceNode::rewardId)
        .Add("amount", &ResourceNode::amount)
        .Add("load_per_reward", &ResourceNode::loadPerReward)
        .Add("gathering_rate_per_min", &ResourceNode::gatheringRatePerMin)
        .Add("experience", &ResourceNode::experience)
        .Add("reward_descriptions", &ResourceNode::rewardDescriptions)
        .Add("style", &ResourceNode::style)
        .Add("copy", &ResourceNode::copy); // The tables call texts "copy".
}

bool ResourceNodeExtension::IsLevelUnlocked(const ResourceNode& node) {
    // The attribute holds the highest unlocked level, not a flag per level. A value of 3 unlocks
    // levels up to and including 3, but not 4.
    return AttributeService::Query(PelloryAttributeGroups::GATHERING_NODE_LEVEL_UNLOCK) >=
           static_cast<float>(node.level);
}

Ref<ResourceNode> ResourceNodeInstance::GetResourceNode() const {
    // The definition is looked up on each call instead of being kept in the instance. Callers have
    // to check the result before they use it.
    return TechTreeStore::Tables().resourceNodes[resourceNodeId];
}

void ResourceNodeInstance::Describe(Fields<ResourceNodeInstance>& fields) {
    fields.Add("resource_node_id", &ResourceNodeInstance::resourceNodeId)
        .Add("instance_id", &ResourceNodeInstance::instanceId)
        .Add("reward_type", &ResourceNodeInstance::rewardType)
        .Add("reward_id", &ResourceNodeInstance::rewardId)
        .Add("amount", &ResourceNodeInstance::amount);
}

void ResourceNodeInstancePacket::Describe(Fields<ResourceNodeInstancePacket>& fields) {
    fields.Add("resource_node_instance", &ResourceNodeInstancePacket::resourceNodeInstance)
        .Add("resource_gathering", &ResourceNodeInstancePacket::resourceGathering)
        .Add("reward_descriptions", &ResourceNodeInstancePacket::rewardDescriptions)
        .Add("world_state", &ResourceNodeInstancePacket::worldState);
}

} // namespace Pellory
