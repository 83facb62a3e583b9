#pragma once

#include "game/common/records/reward_type.h"
#include "game/realm/records/scope.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct Cost;
struct RewardDescription;

/// The definition of a fund, a site to which marches bring a resource until its capacity is used up.
struct RewardDump : SharedRecord {
    int id = 0;
    std::string name;
    std::string description;
    std::string displayedAsset;
    std::string displayedPreviewBannerAsset;
    std::string displayedResultBannerAsset;
    int level = 0;
    Scope scope = Scope::GENERAL;
    RewardType rewardType = RewardType::ROLL;
    int rewardId = 0;
    std::string familyId;
    uint64_t capacity = 0;
    /// The amount that the player pays for sending one march to the fund.
    uint64_t rewardDropIncrement = 0;
    std::string rewardDropDescription;
    std::optional<RewardType> rewardDropIconRewardType;
    std::optional<int> rewardDropIconRewardId;
    std::vector<Ref<RewardDescription>> rewardDescriptions;

    static void Describe(Fields<RewardDump>& fields);
};

class RewardDumpExtension {
public:
    /// Always true, because funds need no research, unlike jobs and rivals.
    static bool IsLevelUnlocked(const RewardDump&) { return true; }
    static Ref<Cost> GetDropIncrementAsCost(const RewardDump& dump);
};

/// One fund in the city.
struct RewardDumpInstance : Object {
    int rewardDumpId = 0;
    int64_t instanceId = 0;
    RewardType rewardType = RewardType::ROLL;
    int rewardId = 0;
    int64_t amount = 0;
    int64_t capacity = 0;
    Scope scope = Scope::GENERAL;
    int64_t scopeId = 0;
    int x = 0;
    int y = 0;
    int z = 0;
    int gridIndex = 0;
    int state = 0;
    int64_t lastDumpingInstanceId = 0;
    bool active = false;

    /// Returns null if the tables lack the definition.
    Ref<RewardDump> GetRewardDump() const;

    static void Describe(Fields<RewardDumpInstance>& fields);
};

} // namespace Pellory
