#pragma once

#include "app/stores/base_store.h"
#include "game/equipment/records/equipment_product.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "observation/observable_dictionary.h"

namespace Nuvo {
class BaseUserKeyValueStorage;
}

namespace Pellory {

class AccessibleTechTree;
struct Equipment;
struct GameState;

/// What one hero or room wears, by slot id.
using EquippedSlots = Dictionary<std::string, Ref<UserEquipmentInstance>>;
/// The pool items that one piece drew, by attribute unlock id.
using ReceivedAttributeUnlocks = Dictionary<int64_t, Ref<UserEquipmentAttributeUnlock>>;

/// The player's pieces, who wears them, and what of them the player has seen on this device.
class EquipmentStore : public BaseStore<EquipmentStore> {
public:
    /// Merges by instance id, in which null removes.
    using PieceUpdate = std::optional<Dictionary<int64_t, Ref<UserEquipmentInstance>>>;
    using UnlockUpdate = std::optional<Dictionary<int64_t, std::optional<ReceivedAttributeUnlocks>>>;
    using SlotIndex = ObservableDictionary<int64_t, EquippedSlots>;

    static constexpr const char* KEY_UNVIEWED_EQUIPMENT_INSTANCES = "unviewed_equipment_instance_ids";
    static constexpr const char* KEY_VIEWED_EQUIPMENT_PRODUCTS = "viewed_equipment_instance_products";
    static constexpr const char* KEY_UNBOXED_EQUIPMENT_IDS = "unboxed_equipment_ids";
    static constexpr const char* KEY_PREVIEWED_EQUIPMENT_IDS = "previewed_equipment_ids";

    EquipmentStore();

    void OnGameStateUpdate(const GameState& gameState);
    /// In both, a row older than the one held is ignored.
    void OnUserEquipmentUpdate(const PieceUpdate& update);
    void OnAttributeUnlockUpdate(const UnlockUpdate& update);

    /// Null for what is neither a hero nor a land.
    SlotIndex* GetObservableEquipDict(EntityType entityType);
    /// These two throw `ArgumentError` for what is neither a hero nor a land.
    EquippedSlots GetAttachedUserEquipment(EntityType entityType, int64_t entityId);
    Ref<UserEquipmentInstance> GetEquipmentInSlot(EntityType entityType, int64_t entityId, const std::string& slotId);
    /// Pieces that name no entity type do not count for the first of these, but do for the second.
    bool ExistsEquipableEmptyEquipmentSlotsForEntity(EntityType entityType, int entityId);
    bool ExistsUnequippedEquipmentInSlot(EntityType entityType, const std::string& slotId) const;

    bool IsEquipmentUnboxed(int64_t equipmentId) const { return unboxedEquipmentIds.Contains(equipmentId); }
    bool IsUnviewedEquipmentInstance(int64_t instanceId) const;
    bool IsUnviewedEquipmentProduct(const EquipmentProduct& product) const;
    bool ExistsUnviewedEquipmentForEntityType(EntityType entityType) const;
    bool ExistsUnviewedEquipmentInSlot(EntityType entityType, const std::string& slotId) const;
    bool ExistsUnviewedEquipmentInstancesInSlot(EntityType entityType, const std::string& slotId) const;
    bool ExistsUnviewedEquipmentProductsInSlot(EntityType entityType, const std::string& slotId) const;
    /// Whether something unviewed has not even been previewed in the slot.
    bool ExistsUnviewedEquipmentPreviewInSlot(EntityType entityType, const std::string& slotId) const;
    HashSet<int64_t> GetUnviewedEquipmentInstanceIdsInSlot(EntityType entityType, const std::string& slotId) const;
    /// The products' equipment ids.
    HashSet<int64_t> GetUnviewedEquipmentProductIdsInSlot(EntityType entityType, const std::string& slotId) const;

    void MarkAllUserEquipmentIdsUnboxed();
    void MarkEquipmentInstanceViewed(int64_t instanceId);
    /// Also forgets the ids that no longer stand for a usable piece.
    void MarkEquipmentInstancesViewedForSlot(EntityType entityType, const std::string& slotId);
    void MarkEquipmentProductsViewedForSlot(EntityType entityType, const std::string& slotId);
    void MarkAllEquipmentProductsViewed();
    void MarkEquipmentPreviewedForSlot(EntityType entityType, const std::string& slotId);

    /// By instance id.
    ObservableDictionary<int64_t, Ref<UserEquipmentInstance>> userEquipmentInstances;
    ObservableDictionary<int64_t, ReceivedAttributeUnlocks> userEquipmentAttributeUnlocks;
    /// An id keeps its entry when its last piece goes.
    Dictionary<int64_t, std::vector<Ref<UserEquipmentInstance>>> userEquipmentInstancesByEquipmentId;
    SlotIndex equippedSlotsByHeroType;
    SlotIndex equippedSlotsByLandId;

    /// These notify at once, not at the end of the frame's transaction. To follow all that is
    /// unviewed, observe both the instances and the products.
    SimpleObservable<> unequippedEquipmentObservable;
    SimpleObservable<> unviewedEquipmentInstancesObservable;
    SimpleObservable<> viewedEquipmentProductsObservable;
    /// Anything that can change `ExistsUnviewedEquipmentPreviewInSlot`.
    SimpleObservable<> previewedEquipmentObservable;

private:
    using EquipmentTest = std::function<bool(const Equipment&)>;

    void OnTechTreeUpdated(const Ref<AccessibleTechTree>& tables);
    bool TrackUnviewed(int64_t instanceId, const Ref<UserEquipmentInstance>& row);
    bool TrackUnequipped(int64_t instanceId, const Ref<UserEquipmentInstance>& row);
    bool HasUnequipped(EntityType entityType, const std::string& slotId) const;
    void ProcessUserEquipmentInstance(int64_t instanceId, const Ref<UserEquipmentInstance>& row);
    SlotIndex* IndexOfWearer(const Ref<UserEquipmentInstance>& piece);
    void IndexByEquipmentId();
    void MergeUnlocks(int64_t instanceId, const ReceivedAttributeUnlocks& rows);

    void LoadViewState();
    template <class T>
    void Save(const char* key, const HashSet<T>& items);
    void OnUnviewedInstancesChanged();
    void ForgetUnboxedOfPiecesGone();
    void MarkProductsViewed(const EquipmentTest& test);
    Ref<Equipment> RecordOfPiece(int64_t instanceId) const;
    HashSet<int64_t> UnviewedInstanceIds(const EquipmentTest& test) const;
    HashSet<int64_t> UnviewedProductIds(const EquipmentTest& test) const;
    HashSet<int64_t> UnpreviewedIds(EntityType entityType, const std::string& slotId) const;

    AggregatedTransactional equipmentInstanceTrx;
    /// Instance ids, by the entity type and the slot that their record requires.
    Dictionary<EntityType, Dictionary<std::string, HashSet<int64_t>>> unequippedEquipmentCounts;

    /// Where the four sets below were loaded from; null before the first game state.
    Handle<BaseUserKeyValueStorage> persistentKeyValueStorage;
    HashSet<int64_t> unboxedEquipmentIds;
    HashSet<int64_t> unviewedEquipmentInstanceIds;
    HashSet<EquipmentProductKey> viewedEquipmentProducts;
    /// The instance ids of pieces and the equipment ids of products, together.
    HashSet<int64_t> previewedEquipments;
    bool afterFirstGameStateUpdate = false;
};

} // namespace Pellory
