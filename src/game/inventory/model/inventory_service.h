#pragma once

#include "game/common/records/reward_type.h"
#include "game/inventory/records/counter_unit.h"
#include "game/inventory/records/resource.h"

#include <array>
#include <functional>

namespace Pellory {

/// Items that the player can use to get a certain amount of a resource or of energy.
struct ItemSelection {
    /// How many of each item to use. The keys are item ids.
    Dictionary<int, int64_t> counts;
    /// How much the selected items grant together. This may be more or less than the requested amount.
    int64_t filledRewardAmount = 0;
};

/// Queries about the items in the tables, and about how many of them the player owns.
class InventoryService {
public:
    using Items = std::vector<Ref<CounterUnit>>;
    using ItemsByType = Dictionary<CounterUnit::Type, Items>;

    /// Returns the item's record, or null if the tables lack it or haven't been loaded yet.
    static Ref<CounterUnit> GetItem(int itemId);
    /// Maps each item type to a sorted list of its items, including those that players can no longer get. The reference
    /// is valid until the tables change.
    static const ItemsByType& CounterUnitsByType();
    static constexpr std::array<ResourceType, 4> ResourceTypes() {
        return {ResourceType::RES1, ResourceType::RES2, ResourceType::RES3, ResourceType::RES4};
    }

    /// Whether lists show the item. An item that players can no longer get is only shown to those who still own some.
    static bool IsListed(const CounterUnit& item);
    /// Returns the items of this type from the tables, sorted by `CounterUnitSortComparer`. Leaves out items that
    /// `IsListed` or `include` rejects, and items of another class than `T`.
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
    /// Returns the same as `GetOwnedCount`. The items of the player's crew aren't counted.
    static int64_t GetCombinedCount(int itemId) { return GetOwnedCount(itemId); }
    /// Returns the total value of the player's items with this id, such as the experience that they grant. Returns null
    /// if such items have no value, and 0 if the tables don't contain the item.
    static std::optional<float> GetOwnedValue(int itemId);
    static int64_t GetOwnedHeroExperience();
    static std::vector<Ref<AvatarCounterUnit>> GetAvailableAvatars();

    /// Returns the items that grant this resource or this energy, except those that players can no longer get. This and
    /// the next function throw `NotImplementedError` if the reward is anything else.
    static Items GetItemsGrantingReward(RewardType rewardType, int rewardId);
    /// Selects as many of the player's items as are needed to get `rewardAmount` of the reward, beginning with the
    /// items that grant most. If they can't grant exactly this amount, the selection grants less. With
    /// `shouldOverfill`, it grants more instead, if the player has enough items.
    static ItemSelection GetAutoItemsGrantingReward(RewardType rewardType, int rewardId, int64_t rewardAmount,
                                                    bool shouldOverfill);

    static void LogUserItems();
    static void OnTechTreeUpdate();
};

} // namespace Pellory
