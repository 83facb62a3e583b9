#pragma once

#include "game/common/records/reward_type.h"
#include "game/inventory/records/counter_unit.h"
#include "game/inventory/records/resource.h"

#include <array>
#include <functional>

namespace Pellory {

/// Items chosen to make up an amount of a resource or of energy.
struct ItemSelection {
    /// How many to use, by item id.
    Dictionary<int, int64_t> counts;
    /// What they grant together, which may be more or less than was asked for.
    int64_t filledRewardAmount = 0;
};

/// Queries over the item catalogue and what the player holds of it.
class InventoryService {
public:
    using Items = std::vector<Ref<CounterUnit>>;
    using ItemsByType = Dictionary<CounterUnit::Type, Items>;

    /// Null when the tables lack it, or there are none yet.
    static Ref<CounterUnit> GetItem(int itemId);
    /// A sorted list for every type, inactive items included. It lasts until the tables change.
    static const ItemsByType& CounterUnitsByType();
    static constexpr std::array<ResourceType, 4> ResourceTypes() {
        return {ResourceType::RES1, ResourceType::RES2, ResourceType::RES3, ResourceType::RES4};
    }

    /// Whether to list the item: what has been withdrawn stays for those who still hold some.
    static bool IsListed(const CounterUnit& item);
    /// Those listed that are of the type and a `T`, and pass the filter, sorted.
    template <std::derived_from<CounterUnit> T = CounterUnit>
    static std::vector<Ref<T>> GetItemsOfType(CounterUnit::Type type,
                                              const std::type_identity_t<std::function<bool(const T&)>>& include = {}) {
        std::vector<Ref<T>> matches;
        for (const Ref<CounterUnit>& unit : CounterUnitsByType().Get(type)) {
            if (Ref<T> item = unit.As<T>(); item && IsListed(*item) && (!include || include(*item)))
                matches.push_back(std::move(item));
        }
        return matches;
    }

    static int64_t GetOwnedCount(int itemId);
    /// The group's holdings do not count.
    static int64_t GetCombinedCount(int itemId) { return GetOwnedCount(itemId); }
    /// Nothing for an item without a value, and 0 for one that the tables lack.
    static std::optional<float> GetOwnedValue(int itemId);
    static int64_t GetOwnedHeroExperience();
    static std::vector<Ref<AvatarCounterUnit>> GetAvailableAvatars();

    /// These two throw `NotImplementedError` unless the reward is a resource or energy.
    static Items GetItemsGrantingReward(RewardType rewardType, int rewardId);
    /// Takes held items, the largest first, without passing the amount. With `shouldOverfill` it then
    /// makes up the rest with the smallest.
    static ItemSelection GetAutoItemsGrantingReward(RewardType rewardType, int rewardId, int64_t rewardAmount,
                                                    bool shouldOverfill);

    static void LogUserItems();
    static void OnTechTreeUpdate();
};

} // namespace Pellory
