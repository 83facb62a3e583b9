#pragma once

#include "game/common/records/reward_type.h"
#include "game/realm/records/scope.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

struct ResourceGathering;
struct RewardDescription;
struct WorldStatePacket;

/// The definition of a site that marches gather a reward from.
struct ResourceNode : SharedRecord {
    /// What `loadPerReward` is multiplied by.
    static constexpr float INTERNAL_SCALE = 100;

    int id = 0;
    std::string name;
    std::string description;
    std::string displayedAsset;
    std::string displayedPreviewBannerAsset;
    std::string displayedResultBannerAsset;
    int level = 0;
    Scope scope = Scope::GENERAL;
    std::optional<int> biomeId;
    RewardType rewardType = RewardType::ROLL;
    int rewardId = 0;
    int64_t amount = 0;
    float loadPerReward = INTERNAL_SCALE;
    float gatheringRatePerMin = 0;
    int experience = 0;
    std::vector<Ref<RewardDescription>> rewardDescriptions;
    ValueDictionary style;
    Dictionary<std::string, std::string> copy;

    static void Describe(Fields<ResourceNode>& fields);
};

class ResourceNodeExtension {
public:
    static constexpr const char* ACTION_NAME = "action_name";
    static constexpr const char* LOCATION_NAME = "location_name";

    static float GetLoadPerReward(const ResourceNode& node) {
        return node.loadPerReward / ResourceNode::INTERNAL_SCALE;
    }
    static bool IsLevelUnlocked(const ResourceNode& node);

    /// These are empty when the definition does not say.
    static std::string GetActionName(const ResourceNode& node) { return node.copy.Get(ACTION_NAME); }
    static std::string GetLocationName(const ResourceNode& node) { return node.copy.Get(LOCATION_NAME); }
};

/// One node on the map, with the amount that it has left.
struct ResourceNodeInstance : Object {
    int resourceNodeId = 0;
    int64_t instanceId = 0;
    RewardType rewardType = RewardType::ROLL;
    int rewardId = 0;
    int64_t amount = 0;

    /// Null when the tables lack it.
    Ref<ResourceNode> GetResourceNode() const;

    static void Describe(Fields<ResourceNodeInstance>& fields);
};

struct ResourceNodeInstancePacket : Object {
    Ref<ResourceNodeInstance> resourceNodeInstance;
    Ref<ResourceGathering> resourceGathering;
    std::vector<Ref<RewardDescription>> rewardDescriptions;
    Ref<WorldStatePacket> worldState;

    static void Describe(Fields<ResourceNodeInstancePacket>& fields);
};

} // namespace Pellory
