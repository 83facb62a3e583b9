#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/value.h"

#include <functional>

namespace Pellory {

struct CounterUnit;
struct InventoryCategory;

/// One entry of an inventory list, as it was when the list was made.
struct InventoryItemDatum {
    enum class ItemValueType { AMOUNT, TIME_IN_SECONDS };

    std::string name;
    std::string iconAddress;
    RewardType rewardType = RewardType::ROLL;
    int rewardId = 0;
    int64_t amount = 0;
    std::optional<int64_t> cap;
    bool canUse = false;
    bool canUseMulti = false;
    bool canGift = false;
    /// Nothing when it is not for sale.
    std::optional<int> pointsCost;
    std::optional<float> value;
    ItemValueType valueType = ItemValueType::AMOUNT;
    int sortOrder = 0;

    bool operator==(const InventoryItemDatum&) const = default;
    bool operator<(const InventoryItemDatum& other) const { return sortOrder < other.sortOrder; }
    int32_t GetHashCode() const { return CombineHashes(rewardType, rewardId, amount); }
};

class InventoryItemDatumExtension {
public:
    using UseCallback = Completion<void(const InventoryItemDatum& entry, int64_t amount, const Value& answer)>;
    using PurchaseCallback = Completion<void(const InventoryItemDatum& entry, int amount)>;

    static InventoryItemDatum FromCounterUnit(const CounterUnit& unit);

    /// Also when it has been withdrawn, since those who hold some use it as before.
    static bool IsSpeedupToken(const InventoryItemDatum& entry);
    /// These two are false for an inactive item.
    static bool IsResourceToken(const InventoryItemDatum& entry);
    static bool IsEnergyToken(const InventoryItemDatum& entry);

    /// These two show a failure to the player, and do nothing for an entry that is no item of the tables.
    static void Consume(const InventoryItemDatum& entry, int64_t amount, const Ref<Object>& context = nullptr,
                        UseCallback onCompleted = {});
    static void PurchaseWithPoints(const InventoryItemDatum& entry, int amount, PurchaseCallback onCompleted = {});
};

class InventoryCategoryExtension {
public:
    /// The tab's active items in their order, whether the player holds any or not.
    static std::vector<InventoryItemDatum> GetItemData(const InventoryCategory& category,
                                                       const std::function<bool(const CounterUnit&)>& filter = {});
};

} // namespace Pellory
