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

/// The furniture that one hero or room uses. The keys are slot ids.
using EquippedSlots = Dictionary<std::string, Ref<UserEquipmentInstance>>;
/// The random attributes that the server has chosen for one piece. The keys are attribute unlock ids.
using ReceivedAttributeUnlocks = Dictionary<int64_t, Ref<UserEquipmentAttributeUnlock>>;

/// The player's furniture, and the heroes and rooms that use it. The store also remembers on this device which
/// furniture the player has already seen.
class EquipmentStore : public BaseStore<EquipmentStore> {
public:
    /// Changes to merge into the store. The keys are instance ids. A null value removes the piece.
    using PieceUpdate = std::optional<Dictionary<int64_t, Ref<UserEquipmentInstance>>>;
    using UnlockUpdate = std::optional<Dictionary<int64_t, std::optional<ReceivedAttributeUnlocks>>>;
    /// The keys are hero types or land ids.
    using SlotsByWearer = ObservableDictionary<int64_t, EquippedSlots>;

    static constexpr const char* KEY_UNVIEWED_EQUIPMENT_INSTANCES = "unviewed_equipment_instance_ids";
    static constexpr const char* KEY_VIEWED_EQUIPMENT_PRODUCTS = "viewed_equipment_instance_products";
    static constexpr const char* KEY_UNBOXED_EQUIPMENT_IDS = "unboxed_equipment_ids";
    static constexpr const char* KEY_PREVIEWED_EQUIPMENT_IDS = "previewed_equipment_ids";

    EquipmentStore();

    void OnGameStateUpdate(const GameState& gameState);
    /// This and the next function merge changes into the store. A row that is older than the stored one is ignored. But
    /// an attribute unlock that is no longer active always replaces the stored one.
    void OnUserEquipmentUpdate(const PieceUpdate& update);
    void OnAttributeUnlockUpdate(const UnlockUpdate& update);

    /// Returns the furniture that each hero uses or that each room uses, depending on `entityType`. The keys are hero
    /// types or land ids. Returns null for any other entity type.
    SlotsByWearer* GetObservableEquipDict(EntityType entityType);
    /// This and the next function return the furniture that the hero or room uses. They throw `ArgumentError` if the
    /// entity type is neither a hero nor a land.
    EquippedSlots GetAttachedUserEquipment(EntityType entityType, int64_t entityId);
    Ref<UserEquipmentInstance> GetEquipmentInSlot(EntityType entityType, int64_t entityId, const std::string& slotId);
    /// Whether the hero or room has an empty slot for which the player owns an unequipped piece. Only counts active
    /// furniture whose `PelloryEquipmentEquipability` names both this entity type and this slot.
    bool ExistsEquipableEmptyEquipmentSlotsForEntity(EntityType entityType, int entityId);
    /// Whether the player owns an unequipped piece that is made for this slot. Inactive furniture doesn't count, nor do
    /// pieces that require another entity type.
    bool ExistsUnequippedEquipmentInSlot(EntityType entityType, const std::string& slotId) const;

    bool IsEquipmentUnboxed(int64_t equipmentId) const { return unboxedEquipmentIds.Contains(equipmentId); }
    bool IsUnviewedEquipmentInstance(int64_t instanceId) const;
    bool IsUnviewedEquipmentProduct(const EquipmentProduct& product) const;
    bool ExistsUnviewedEquipmentForEntityType(EntityType entityType) const;
    bool ExistsUnviewedEquipmentInSlot(EntityType entityType, const std::string& slotId) const;
    bool ExistsUnviewedEquipmentInstancesInSlot(EntityType entityType, const std::string& slotId) const;
    bool ExistsUnviewedEquipmentProductsInSlot(EntityType entityType, const std::string& slotId) const;
    /// Whether some piece or product for the slot is still new to the player: they haven't viewed it, and
    /// `MarkEquipmentPreviewedForSlot` hasn't marked it.
    bool ExistsUnviewedEquipmentPreviewInSlot(EntityType entityType, const std::string& slotId) const;
    HashSet<int64_t> GetUnviewedEquipmentInstanceIdsInSlot(EntityType entityType, const std::string& slotId) const;
    /// Returns the products that fit the slot, and that the player hasn't viewed yet. The result contains their
    /// equipment ids, and not their product ids.
    HashSet<int64_t> GetUnviewedEquipmentProductIdsInSlot(EntityType entityType, const std::string& slotId) const;

    void MarkAllUserEquipmentIdsUnboxed();
    void MarkEquipmentInstanceViewed(int64_t instanceId);
    /// Marks the player's pieces for the slot as viewed. This also forgets unviewed pieces that the player no longer
    /// has, or whose equipment is inactive.
    void MarkEquipmentInstancesViewedForSlot(EntityType entityType, const std::string& slotId);
    void MarkEquipmentProductsViewedForSlot(EntityType entityType, const std::string& slotId);
    void MarkAllEquipmentProductsViewed();
    void MarkEquipmentPreviewedForSlot(EntityType entityType, const std::string& slotId);

    /// The player's furniture. The keys are instance ids.
    ObservableDictionary<int64_t, Ref<UserEquipmentInstance>> userEquipmentInstances;
    ObservableDictionary<int64_t, ReceivedAttributeUnlocks> userEquipmentAttributeUnlocks;
    /// Maps equipment ids to the player's pieces of this kind. The list is empty after the player has lost the last
    /// piece.
    Dictionary<int64_t, std::vector<Ref<UserEquipmentInstance>>> userEquipmentInstancesByEquipmentId;
    SlotsByWearer equippedSlotsByHeroType;
    SlotsByWearer equippedSlotsByLandId;

    /// Notifies its observers when the result of `ExistsUnequippedEquipmentInSlot` may have changed. This and the next
    /// three observables do so immediately, and not at the end of the frame's transaction.
    SimpleObservable<> unequippedEquipmentObservable;
    SimpleObservable<> unviewedEquipmentInstancesObservable;
    SimpleObservable<> viewedEquipmentProductsObservable;
    /// Notifies its observers when the result of `ExistsUnviewedEquipmentPreviewInSlot` may have changed, because the
    /// player has got new furniture or has looked at it.
    SimpleObservable<> previewedEquipmentObservable;

private:
    using EquipmentPredicate = std::function<bool(const Equipment&)>;

    void OnTechTreeUpdated(const Ref<AccessibleTechTree>& tables);
    bool TrackUnviewed(int64_t instanceId, const Ref<UserEquipmentInstance>& row);
    bool TrackUnequipped(int64_t instanceId, const Ref<UserEquipmentInstance>& row);
    bool HasUnequipped(EntityType entityType, const std::string& slotId) const;
    void StoreOrRemovePiece(int64_t instanceId, const Ref<UserEquipmentInstance>& newPiece);
    /// Returns `equippedSlotsByHeroType` if a hero uses the piece, and `equippedSlotsByLandId` if a room does. Null if
    /// the piece is null, or if no hero or room uses it.
    SlotsByWearer* FindSlotsByWearer(const Ref<UserEquipmentInstance>& piece);
    void IndexByEquipmentId();
    void MergeUnlocks(int64_t instanceId, const ReceivedAttributeUnlocks& rows);

    void LoadViewState();
    template <class T>
    void Save(const char* key, const HashSet<T>& items);
    void OnUnviewedInstancesChanged();
    void ForgetUnboxedKindsWithoutPieces();
    void MarkProductsViewed(const EquipmentPredicate& predicate);
    Ref<Equipment> EquipmentOfStoredPiece(int64_t instanceId) const;
    HashSet<int64_t> UnviewedInstanceIds(const EquipmentPredicate& predicate) const;
    HashSet<int64_t> EquipmentIdsOfUnviewedProducts(const EquipmentPredicate& predicate) const;
    HashSet<int64_t> UnpreviewedIds(EntityType entityType, const std::string& slotId) const;

    AggregatedTransactional equipmentInstanceTrx;
    /// The player's unused pieces of furniture that are made for a certain slot, without inactive furniture. The sets
    /// contain their instance ids. The outer key is the entity type that the pieces require, or `EntityType::Unknown`
    /// if they require none. The inner key is the slot id.
    Dictionary<EntityType, Dictionary<std::string, HashSet<int64_t>>> unequippedIdsBySlot;

    /// The storage on the device for the next four sets. Null before the first game state.
    Handle<BaseUserKeyValueStorage> persistentKeyValueStorage;
    HashSet<int64_t> unboxedEquipmentIds;
    HashSet<int64_t> unviewedEquipmentInstanceIds;
    HashSet<EquipmentProductKey> viewedEquipmentProducts;
    /// Furniture for which `MarkEquipmentPreviewedForSlot` has removed the badge for new furniture from slots. Contains
    /// the instance ids of the player's own pieces, and the equipment ids of products.
    HashSet<int64_t> previewedEquipments;
    bool afterFirstGameStateUpdate = false;
};

} // namespace Pellory
