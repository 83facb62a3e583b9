#include "game/equipment/model/equipment_store.h"

#include "game/common/rewards/reward_service.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/records/game_state.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/equipment/model/equipment_attribute_driver.h"
#include "game/equipment/model/equipment_reward_detail_factory.h"
#include "game/equipment/model/equipment_utils.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/model/user_equipment_instance_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/ui/equipment_prerequisites.h"
#include "game/equipment/ui/equipment_toast_producer.h"

namespace Pellory {

EquipmentStore::EquipmentStore() {
    // The changes that an answer makes to these dictionaries are committed together.
    equipmentInstanceTrx.AddAll(userEquipmentInstances, equippedSlotsByHeroType, equippedSlotsByLandId);
    storeTrx.AddAll(equipmentInstanceTrx, userEquipmentAttributeUnlocks);
    AddResponseHook("user_equipment_instances", {this, &EquipmentStore::OnUserEquipmentUpdate});
    AddResponseHook("user_equipment_attribute_unlocks", {this, &EquipmentStore::OnAttributeUnlockUpdate});
    TechTreeStore::Instance().OnTechTreeUpdated.Add({this, &EquipmentStore::OnTechTreeUpdated});

    AddStoreObserver<EquipmentAttributeDriver>(*this);
    AddStoreObserver<EquipmentPrerequisiteDriver>(*this);
    RegisterEquipmentPrerequisiteGroups();
    PelloryToastManager::TryRegisterProducer(New<EquipmentToastProducer>());
    RewardService::RegisterRewardTypeDetailFactory(RewardType::EQUIPMENT, New<EquipmentRewardDetailFactory>());
}

void EquipmentStore::OnGameStateUpdate(const GameState& gameState) {
    LoadViewState();
    OnUserEquipmentUpdate(gameState.userEquipmentInstances);
    OnAttributeUnlockUpdate(gameState.userEquipmentAttributeUnlocks);
    // Marks all owned furniture as unboxed if nothing is saved about it, as on a new device. Otherwise, it would be
    // presented as new.
    const bool isFirstUpdate = !std::exchange(afterFirstGameStateUpdate, true);
    if (isFirstUpdate && unboxedEquipmentIds.IsEmpty())
        MarkAllUserEquipmentIdsUnboxed();
}

// Fills `unequippedIdsBySlot` again, because pieces may have arrived before the tables that describe them. Also
// notifies the observers of products, because the new tables may contain new products.
void EquipmentStore::OnTechTreeUpdated(const Ref<AccessibleTechTree>&) {
    unequippedIdsBySlot.Clear();
    for (const auto& [instanceId, piece] : userEquipmentInstances)
        TrackUnequipped(instanceId, piece);
    unequippedEquipmentObservable.NotifyObserversSafe();
    viewedEquipmentProductsObservable.NotifyObserversSafe();
}

void EquipmentStore::OnUserEquipmentUpdate(const PieceUpdate& update) {
    if (!update)
        return;
    bool unviewedChanged = false;
    bool unequippedChanged = false;
    {
        const TransactionScope transaction(equipmentInstanceTrx);
        for (const auto& [instanceId, row] : *update) {
            const Ref<UserEquipmentInstance> storedPiece = userEquipmentInstances.Get(instanceId);
            if (row && storedPiece && storedPiece->rowVersion > row->rowVersion)
                continue;
            unviewedChanged |= TrackUnviewed(instanceId, row);
            unequippedChanged |= TrackUnequipped(instanceId, row);
            StoreOrRemovePiece(instanceId, row);
        }
        IndexByEquipmentId();
    }
    // The sets of unviewed and unequipped furniture aren't part of the transaction, and have their own observers.
    if (unviewedChanged)
        OnUnviewedInstancesChanged();
    if (unequippedChanged)
        unequippedEquipmentObservable.NotifyObserversSafe();
    // If the player has lost all pieces of a kind, this kind counts as new again in the reveal of rewards.
    ForgetUnboxedKindsWithoutPieces();
}

// Adds an unequipped piece to `unviewedEquipmentInstanceIds` if it is new. If `row` is null, removes the piece instead,
// but only if it is still in the store. Returns whether the set has changed.
bool EquipmentStore::TrackUnviewed(int64_t instanceId, const Ref<UserEquipmentInstance>& row) {
    const bool isOwned = userEquipmentInstances.Contains(instanceId);
    // The set is saved on the device, so it can also contain pieces that the player has lost on another device.
    // `MarkEquipmentInstancesViewedForSlot` removes those.
    if (!row)
        return isOwned && unviewedEquipmentInstanceIds.Remove(instanceId);
    // The first game state contains the furniture that the player already had.
    const bool isNew = afterFirstGameStateUpdate && !isOwned;
    return isNew && !UserEquipmentInstanceExtension::IsEquipped(*row) && unviewedEquipmentInstanceIds.Add(instanceId);
}

// Updates `unequippedIdsBySlot` for one piece. `row` is null if the player has lost the piece. The store still has the
// piece then, and removes it afterwards. Returns whether the set for the piece's slot has changed. If furniture becomes
// inactive later, `OnTechTreeUpdated` removes it.
bool EquipmentStore::TrackUnequipped(int64_t instanceId, const Ref<UserEquipmentInstance>& row) {
    const Ref<Equipment> equipment =
        row ? PelloryEquipmentExtension::Find(row->equipmentId) : EquipmentOfStoredPiece(instanceId);
    if (!equipment || !equipment->equipability->requiredSlotId)
        return false;
    const EntityType entityType = equipment->equipability->requiredEntityType.value_or(EntityType::Unknown);
    HashSet<int64_t>& unequippedIds = unequippedIdsBySlot[entityType][*equipment->equipability->requiredSlotId];
    if (!row || UserEquipmentInstanceExtension::IsEquipped(*row))
        return unequippedIds.Remove(instanceId);
    return equipment->active && unequippedIds.Add(instanceId);
}

// Replaces the stored piece with `newPiece`, or removes it if `newPiece` is null. The piece's old slot is only emptied
// if it still contains this piece, because an earlier row of the same answer may already have put another piece there.
void EquipmentStore::StoreOrRemovePiece(int64_t instanceId, const Ref<UserEquipmentInstance>& newPiece) {
    const Ref<UserEquipmentInstance> oldPiece = userEquipmentInstances.Get(instanceId);
    // Null if there is no old piece, or if it was in no slot. Heroes and rooms have separate dictionaries.
    if (SlotsByWearer* slotsByWearer = FindSlotsByWearer(oldPiece)) {
        EquippedSlots slots = slotsByWearer->Get(*oldPiece->attachedEntityId);
        if (slots.Get(oldPiece->attachedSlotId) == oldPiece) {
            slots.Remove(oldPiece->attachedSlotId);
            slotsByWearer->Put(*oldPiece->attachedEntityId, std::move(slots));
        }
    }
    if (!newPiece) {
        userEquipmentInstances.Remove(instanceId);
        return;
    }
    userEquipmentInstances.Put(newPiece->instanceId, newPiece);
    if (SlotsByWearer* slotsByWearer = FindSlotsByWearer(newPiece)) {
        EquippedSlots slots = slotsByWearer->Get(*newPiece->attachedEntityId);
        slots.Set(newPiece->attachedSlotId, newPiece);
        slotsByWearer->Put(*newPiece->attachedEntityId, std::move(slots));
    }
}

EquipmentStore::SlotsByWearer* EquipmentStore::FindSlotsByWearer(const Ref<UserEquipmentInstance>& piece) {
    const bool isWorn = piece && UserEquipmentInstanceExtension::IsEquipped(*piece);
    return isWorn ? GetObservableEquipDict(*piece->attachedEntityType) : nullptr;
}

void EquipmentStore::IndexByEquipmentId() {
    for (auto& [equipmentId, pieces] : userEquipmentInstancesByEquipmentId)
        pieces.clear();
    for (const auto& [instanceId, piece] : userEquipmentInstances)
        userEquipmentInstancesByEquipmentId[piece->equipmentId].push_back(piece);
}

void EquipmentStore::OnAttributeUnlockUpdate(const UnlockUpdate& update) {
    if (!update)
        return;
    const TransactionScope transaction(userEquipmentAttributeUnlocks);
    for (const auto& [instanceId, rows] : *update) {
        if (rows)
            MergeUnlocks(instanceId, *rows);
        else
            userEquipmentAttributeUnlocks.Remove(instanceId);
    }
}

void EquipmentStore::MergeUnlocks(int64_t instanceId, const ReceivedAttributeUnlocks& rows) {
    ReceivedAttributeUnlocks unlocks = userEquipmentAttributeUnlocks.Get(instanceId);
    for (const auto& [unlockId, row] : rows) {
        const Ref<UserEquipmentAttributeUnlock> storedUnlock = unlocks.Get(unlockId);
        // A row that deactivates an unlock is always stored, whatever its version is.
        const bool isOutdated = row && row->active && storedUnlock && row->rowVersion < storedUnlock->rowVersion;
        if (!row)
            unlocks.Remove(unlockId);
        else if (!isOutdated)
            unlocks.Set(unlockId, row);
    }
    userEquipmentAttributeUnlocks.Put(instanceId, std::move(unlocks));
}

EquipmentStore::SlotsByWearer* EquipmentStore::GetObservableEquipDict(EntityType entityType) {
    switch (entityType) {
    case EntityType::Hero: return &equippedSlotsByHeroType;
    case EntityType::Land: return &equippedSlotsByLandId;
    default: return nullptr;
    }
}

EquippedSlots EquipmentStore::GetAttachedUserEquipment(EntityType entityType, int64_t entityId) {
    const SlotsByWearer* slotsByWearer = GetObservableEquipDict(entityType);
    if (!slotsByWearer)
        throw ArgumentError(Format("Entity type {0} not supported", entityType));
    return slotsByWearer->Get(entityId);
}

Ref<UserEquipmentInstance> EquipmentStore::GetEquipmentInSlot(EntityType entityType, int64_t entityId,
                                                              const std::string& slotId) {
    return GetAttachedUserEquipment(entityType, entityId).Get(slotId);
}

bool EquipmentStore::ExistsEquipableEmptyEquipmentSlotsForEntity(EntityType entityType, int entityId) {
    for (const auto& [slotId, slot] : EquipmentUtils::GetEquipmentSlotItemViewsForEntity(entityType, entityId)) {
        if (HasUnequipped(entityType, slotId) && !GetEquipmentInSlot(entityType, entityId, slotId))
            return true;
    }
    return false;
}

bool EquipmentStore::ExistsUnequippedEquipmentInSlot(EntityType entityType, const std::string& slotId) const {
    // The key `Unknown` contains the pieces that don't require a certain entity type.
    return HasUnequipped(entityType, slotId) || HasUnequipped(EntityType::Unknown, slotId);
}

bool EquipmentStore::HasUnequipped(EntityType entityType, const std::string& slotId) const {
    const auto* idsBySlot = unequippedIdsBySlot.Find(entityType);
    const HashSet<int64_t>* unequippedIds = idsBySlot ? idsBySlot->Find(slotId) : nullptr;
    return unequippedIds && !unequippedIds->IsEmpty();
}

Ref<Equipment> EquipmentStore::EquipmentOfStoredPiece(int64_t instanceId) const {
    const Ref<UserEquipmentInstance> piece = userEquipmentInstances.Get(instanceId);
    return piece ? PelloryEquipmentExtension::Find(piece->equipmentId) : nullptr;
}

} // namespace Pellory
