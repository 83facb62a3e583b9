#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/value.h"

#include <functional>

namespace Pellory {

struct CounterUnit;
struct InventoryCategory;

/// One entry in a list of items. It contains the values from the time when the list was made.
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
    /// The price in points. Null if the item isn't for sale.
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

    /// Whether the entry is a speed-up token. Also returns true for tokens that players can no longer get, because
    /// those who still own some can use them.
    static bool IsSpeedupToken(const InventoryItemDatum& entry);
    /// Whether the entry is an item that grants a resource and that players can still get. The next function does the
    /// same for energy.
    static bool IsResourceToken(const InventoryItemDatum& entry);
    static bool IsEnergyToken(const InventoryItemDatum& entry);

    /// This and the next function use or buy the item. If the call fails, the player sees a message. Both do nothing if
    /// the entry isn't an item in the tables.
    static void Consume(const InventoryItemDatum& entry, int64_t amount, const Ref<Object>& context = nullptr,
                        UseCallback onCompleted = {});
    static void PurchaseWithPoints(const InventoryItemDatum& entry, int amount, PurchaseCallback onCompleted = {});
};

class InventoryCategoryExtension {
public:
    /// Returns the category's items that players can still get, in the order in which lists show them. Also includes
    /// items of which this player has none.
    static std::vector<InventoryItemDatum> GetItemData(const InventoryCategory& category,
                                                       const std::function<bool(const CounterUnit&)>& filter = {});
};

} // namespace Pellory
