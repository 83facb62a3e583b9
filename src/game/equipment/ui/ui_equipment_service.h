#pragma once

#include "game/equipment/model/equipment_api.h"

namespace Pellory {

struct EquipmentProduct;
struct UserEquipmentInstance;

/// What screens do with furniture. A refusal of the server's shows the "Error" alert before `failure` runs; one of
/// the client's own is explained to the player, and runs neither callback. `equipmentType` is one of `EquipmentTypes`.
class UIEquipmentService {
public:
    using Failure = RemoteFailureCallback<>;

    static void EquipChecked(const std::string& equipmentType, int64_t instanceId, int entityId,
                             const std::string& slotId, Completion<> success = {}, Failure failure = {});
    static void UnequipChecked(const UserEquipmentInstance& piece, Completion<> success = {}, Failure failure = {});
    static void EquipReplaceChecked(const std::string& equipmentType, int64_t replaceeId, int64_t replacerId,
                                    int entityId, const std::string& slotId, Completion<> success = {},
                                    Failure failure = {});
    /// Whether the call was sent.
    static bool ApplyXpAndUpgradeProgressionLevel(const UserEquipmentInstance& piece, EquipmentProgressionType track,
                                                  int resourceType, int64_t amount, int64_t expectedTargetXp,
                                                  int64_t expectedTargetLevel, Completion<> success = {},
                                                  Failure failure = {});
    /// The new piece only joins the inventory, and counts as viewed.
    static void Buy(const std::string& equipmentType, const EquipmentProduct& product,
                    Completion<void(const Ref<UserEquipmentInstance>&)> success = {}, Failure failure = {});
    static void Sell(const std::string& equipmentType, int64_t instanceId,
                     RemoteSuccessCallback<Ref<RewardCollectingPacket>> success = {}, Failure failure = {});

    /// The unfoldings that allow buying and selling; empty for what is neither a hero nor a land.
    static std::string BuyFurnitureUnlockStep(EntityType entityType);
    static std::string BuyFurnitureUnlockStep(std::string_view equipmentType);
    static std::string RecycleFurnitureUnlockStep(EntityType entityType);
    /// Tells the callback at once whether the key is unfolded, and again on every change until it is.
    static void RegisterUnlockStepObserver(const std::string& key, const Callback<void(bool)>& callback);
    static void RegisterBuyUnlockStepObserver(EntityType entityType, const Callback<void(bool)>& callback) {
        RegisterUnlockStepObserver(BuyFurnitureUnlockStep(entityType), callback);
    }
    static void RegisterRecycleUnlockStepObserver(EntityType entityType, const Callback<void(bool)>& callback) {
        RegisterUnlockStepObserver(RecycleFurnitureUnlockStep(entityType), callback);
    }

    /// Where `ObserverStore` holds the piece that is being previewed.
    static std::string GetLocalEquipmentInstancePreviewKey(EntityType entityType, int entityId);
    static std::string GetGlobalEquipmentInstancePreviewKey() { return "furniture_preview"; }

    /// Takes the home scene to the slot's floor and room, and selects it. Does nothing for a hero without a post.
    static void SelectEquipmentSlot(EntityType entityType, int entityId, const std::string& slotId,
                                    bool isEquipmentEquipped = false);
};

} // namespace Pellory
