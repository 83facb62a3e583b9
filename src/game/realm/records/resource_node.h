#pragma once

#include "game/common/records/reward_type.h"
#include "game/realm/records/scope.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

struct ResourceGathering;
struct RewardDescription;
struct WorldStatePacket;

/// The definition of a job, a site where marches gather a resource.
struct ResourceNode : SharedRecord {
    /// The factor by which `loadPerReward` is larger than the true value.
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
    SharedDictionary style;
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

    /// This and the next function return one of the job's texts, or an empty text if the tables lack it.
    static std::string GetActionName(const ResourceNode& node) { return node.copy.Get(ACTION_NAME); }
    static std::string GetLocationName(const ResourceNode& node) { return node.copy.Get(LOCATION_NAME); }
};

/// One job in the city, with the amount that is left there.
struct ResourceNodeInstance : Object {
    int resourceNodeId = 0;
    int64_t instanceId = 0;
    RewardType rewardType = RewardType::ROLL;
    int rewardId = 0;
    int64_t amount = 0;

    /// Returns null if the tables lack the definition.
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
