#pragma once

#include "game/equipment/model/equipment_api.h"

namespace Pellory {

struct EquipmentProduct;
struct UserEquipmentInstance;

/// Makes the calls about furniture for screens. The player sees the reason if a call fails, or if a check prevents it.
/// `failure` only runs if a call has failed. `equipmentType` is one of `EquipmentTypes`.
class UIEquipmentService {
public:
    using Failure = RemoteFailureCallback<>;

    static void EquipChecked(const std::string& equipmentType, int64_t instanceId, int entityId,
                             const std::string& slotId, Completion<> success = {}, Failure failure = {});
    static void UnequipChecked(const UserEquipmentInstance& piece, Completion<> success = {}, Failure failure = {});
    static void EquipReplaceChecked(const std::string& equipmentType, int64_t replaceeId, int64_t replacerId,
                                    int entityId, const std::string& slotId, Completion<> success = {},
                                    Failure failure = {});
    /// Upgrades `track` if the piece allows it and the player can pay. Returns false if one of these checks fails.
    static bool ApplyXpAndUpgradeProgressionLevel(const UserEquipmentInstance& piece, EquipmentProgressionType track,
                                                  int resourceType, int64_t amount, int64_t expectedTargetXp,
                                                  int64_t expectedTargetLevel, Completion<> success = {},
                                                  Failure failure = {});
    /// Buys a product. The new piece isn't put into a slot, and it counts as viewed.
    static void Buy(const std::string& equipmentType, const EquipmentProduct& product,
                    Completion<void(const Ref<UserEquipmentInstance>&)> success = {}, Failure failure = {});
    static void Sell(const std::string& equipmentType, int64_t instanceId,
                     RemoteSuccessCallback<Ref<RewardCollectingPacket>> success = {}, Failure failure = {});

    /// This and the next two functions return the unfolding that allows buying or recycling the furniture of heroes or
    /// of rooms. Empty for any other type.
    static std::string BuyFurnitureUnlockStep(EntityType entityType);
    static std::string BuyFurnitureUnlockStep(std::string_view equipmentType);
    static std::string RecycleFurnitureUnlockStep(EntityType entityType);
    /// Tells `callback` whether the player has unlocked the feature `key`. Calls it immediately and, if the feature is
    /// still locked, again when the player unlocks it.
    static void RegisterUnlockStepObserver(const std::string& key, const Callback<void(bool)>& callback);
    static void RegisterBuyUnlockStepObserver(EntityType entityType, const Callback<void(bool)>& callback) {
        RegisterUnlockStepObserver(BuyFurnitureUnlockStep(entityType), callback);
    }
    static void RegisterRecycleUnlockStepObserver(EntityType entityType, const Callback<void(bool)>& callback) {
        RegisterUnlockStepObserver(RecycleFurnitureUnlockStep(entityType), callback);
    }

    /// While the player tries out furniture in a slot, `ObserverStore` has two entries about this furniture. This
    /// function returns the key of the `EquipmentPreviewDatum` for one hero or room. The next function returns the key
    /// of the `EquipmentPreviewPair`, which also contains the piece that is in the slot.
    static std::string GetLocalEquipmentInstancePreviewKey(EntityType entityType, int entityId);
    static std::string GetGlobalEquipmentInstancePreviewKey() { return "furniture_preview"; }

    /// Moves the home's camera to the slot's floor and room, and selects the slot. Does nothing if the hero has no
    /// room.
    static void SelectEquipmentSlot(EntityType entityType, int entityId, const std::string& slotId,
                                    bool isEquipmentEquipped = false);
};

} // namespace Pellory
