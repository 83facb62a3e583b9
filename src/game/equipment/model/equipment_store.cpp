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
    equipmentInstanceTrx.AddAll(userEquipmentInstances, equippedSlotsByHeroType, equippedSlotsByLandId);
    storeTrx.AddAll(equipmentInstanceTrx, userEquipmentAttributeUnlocks);
    AddResponseHook("user_equipment_instances", {this, &EquipmentStore::OnUserEquipmentUpdate});
    AddResponseHook("user_equipment_attribute_unlocks", {this, &EquipmentStore::OnAttributeUnlockUpdate});
    TechTreeStore::Instance().OnTechTreeUpdated.Add({this, &EquipmentStore::OnTechTreeUpdated});

    New<EquipmentAttributeDriver>(*this)->OnStoreSetup();
    New<EquipmentPrerequisiteDriver>(*this)->OnStoreSetup();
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
    if (!std::exchange(afterFirstGameStateUpdate, true) && unboxedEquipmentIds.IsEmpty())
        MarkAllUserEquipmentIdsUnboxed();
}

// Fills `unequippedEquipmentCounts` again, because pieces may have arrived before the tables that describe them. Also
// notifies the observers of products, because the new tables may contain new products.
void EquipmentStore::OnTechTreeUpdated(const Ref<AccessibleTechTree>&) {
    unequippedEquipmentCounts.Clear();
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
            const Ref<UserEquipmentInstance> held = userEquipmentInstances.Get(instanceId);
            if (row && held && held->rowVersion > row->rowVersion)
                continue;
            unviewedChanged |= TrackUnviewed(instanceId, row);
            unequippedChanged |= TrackUnequipped(instanceId, row);
            ProcessUserEquipmentInstance(instanceId, row);
        }
        IndexByEquipmentId();
    }
    if (unviewedChanged)
        OnUnviewedInstancesChanged();
    if (unequippedChanged)
        unequippedEquipmentObservable.NotifyObserversSafe();
    ForgetUnboxedOfPiecesGone();
}

bool EquipmentStore::TrackUnviewed(int64_t instanceId, const Ref<UserEquipmentInstance>& row) {
    const bool isHeld = userEquipmentInstances.Contains(instanceId);
    if (!row)
        return isHeld && unviewedEquipmentInstanceIds.Remove(instanceId);
    return afterFirstGameStateUpdate && !isHeld && !UserEquipmentInstanceExtension::IsEquipped(*row) &&
           unviewedEquipmentInstanceIds.Add(instanceId);
}

bool EquipmentStore::TrackUnequipped(int64_t instanceId, const Ref<UserEquipmentInstance>& row) {
    const Ref<Equipment> record = row ? PelloryEquipmentExtension::Find(row->equipmentId) : RecordOfPiece(instanceId);
    if (!record || !record->equipability->requiredSlotId)
        return false;
    const EntityType entityType = record->equipability->requiredEntityType.value_or(EntityType::Unknown);
    HashSet<int64_t>& unequipped = unequippedEquipmentCounts[entityType][*record->equipability->requiredSlotId];
    if (!row || UserEquipmentInstanceExtension::IsEquipped(*row))
        return unequipped.Remove(instanceId);
    return record->active && unequipped.Add(instanceId);
}

// Replaces the stored piece with `row`, or removes it if `row` is null. The piece's old slot is only emptied if it
// still contains this piece, because an earlier row of the same answer may already have put another piece there.
void EquipmentStore::ProcessUserEquipmentInstance(int64_t instanceId, const Ref<UserEquipmentInstance>& row) {
    const Ref<UserEquipmentInstance> held = userEquipmentInstances.Get(instanceId);
    if (SlotIndex* index = IndexOfWearer(held)) {
        EquippedSlots slots = index->Get(*held->attachedEntityId);
        if (slots.Get(held->attachedSlotId) == held) {
            slots.Remove(held->attachedSlotId);
            index->Put(*held->attachedEntityId, std::move(slots));
        }
    }
    if (!row) {
        userEquipmentInstances.Remove(instanceId);
        return;
    }
    userEquipmentInstances.Put(row->instanceId, row);
    if (SlotIndex* index = IndexOfWearer(row)) {
        EquippedSlots slots = index->Get(*row->attachedEntityId);
        slots.Set(row->attachedSlotId, row);
        index->Put(*row->attachedEntityId, std::move(slots));
    }
}

EquipmentStore::SlotIndex* EquipmentStore::IndexOfWearer(const Ref<UserEquipmentInstance>& piece) {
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
        const Ref<UserEquipmentAttributeUnlock> held = unlocks.Get(unlockId);
        if (!row)
            unlocks.Remove(unlockId);
        else if (!row->active || !held || row->rowVersion >= held->rowVersion)
            unlocks.Set(unlockId, row);
    }
    userEquipmentAttributeUnlocks.Put(instanceId, std::move(unlocks));
}

EquipmentStore::SlotIndex* EquipmentStore::GetObservableEquipDict(EntityType entityType) {
    switch (entityType) {
    case EntityType::Hero: return &equippedSlotsByHeroType;
    case EntityType::Land: return &equippedSlotsByLandId;
    default: return nullptr;
    }
}

EquippedSlots EquipmentStore::GetAttachedUserEquipment(EntityType entityType, int64_t entityId) {
    const SlotIndex* index = GetObservableEquipDict(entityType);
    if (!index)
        throw ArgumentError(Format("Entity type {0} not supported", entityType));
    return index->Get(entityId);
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
    return HasUnequipped(entityType, slotId) || HasUnequipped(EntityType::Unknown, slotId);
}

bool EquipmentStore::HasUnequipped(EntityType entityType, const std::string& slotId) const {
    const auto* bySlot = unequippedEquipmentCounts.Find(entityType);
    const HashSet<int64_t>* unequipped = bySlot ? bySlot->Find(slotId) : nullptr;
    return unequipped && !unequipped->IsEmpty();
}

Ref<Equipment> EquipmentStore::RecordOfPiece(int64_t instanceId) const {
    const Ref<UserEquipmentInstance> piece = userEquipmentInstances.Get(instanceId);
    return piece ? PelloryEquipmentExtension::Find(piece->equipmentId) : nullptr;
}

} // namespace Pellory
