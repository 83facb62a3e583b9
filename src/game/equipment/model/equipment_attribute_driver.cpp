#include "game/equipment/model/equipment_attribute_driver.h"

#include "game/equipment/model/user_equipment_instance_extension.h"

namespace Pellory {

std::optional<AttributeSourceType> EquipmentAttributeDriver::GetSourceType(EntityType entityType, bool isGlobal) {
    using enum AttributeSourceType;
    switch (entityType) {
    case EntityType::Hero: return isGlobal ? SOURCE_TYPE_EQUIPMENT_HERO_GLOBAL : SOURCE_TYPE_EQUIPMENT_HERO;
    case EntityType::Land: return isGlobal ? SOURCE_TYPE_EQUIPMENT_LAND_GLOBAL : SOURCE_TYPE_EQUIPMENT_LAND;
    default: return std::nullopt;
    }
}

AttributeValues EquipmentAttributeDriver::GetFloatifiedAttributes(const Dictionary<std::string, int64_t>& attributes) {
    AttributeValues values;
    for (const auto& [name, value] : attributes)
        values.Set(name, static_cast<float>(value));
    return values;
}

void EquipmentAttributeDriver::Setup() {
    observedStore->userEquipmentInstances.ObserveDiff({this, &EquipmentAttributeDriver::OnUserEquipmentInstancesDiff});
    observedStore->userEquipmentAttributeUnlocks.ObserveDiff(
        {this, &EquipmentAttributeDriver::OnUserEquipmentAttributeUnlocksDiff});
}

void EquipmentAttributeDriver::OnUserEquipmentInstancesDiff(
    const Dictionary<int64_t, Ref<UserEquipmentInstance>>& previousPieces) {
    // A piece may have moved to another hero or room, so this updates both. The old record of a new piece is null.
    std::vector<Ref<UserEquipmentInstance>> oldAndNewPieces = previousPieces.Values();
    for (const int64_t instanceId : previousPieces.Keys())
        oldAndNewPieces.push_back(observedStore->userEquipmentInstances.Get(instanceId));
    OnEquipmentEntitiesUpdate(oldAndNewPieces);
}

void EquipmentAttributeDriver::OnUserEquipmentAttributeUnlocksDiff(
    const Dictionary<int64_t, ReceivedAttributeUnlocks>& oldUnlocks) {
    std::vector<Ref<UserEquipmentInstance>> pieces;
    for (const int64_t instanceId : oldUnlocks.Keys())
        pieces.push_back(observedStore->userEquipmentInstances.Get(instanceId));
    OnEquipmentEntitiesUpdate(pieces);
}

void EquipmentAttributeDriver::WriteSources() {
    OnEquipmentEntitiesUpdate(observedStore->userEquipmentInstances.Values());
}

void EquipmentAttributeDriver::OnEquipmentEntitiesUpdate(const std::vector<Ref<UserEquipmentInstance>>& pieces) {
    const TransactionScope batch(*attributeStore);
    Dictionary<EntityType, HashSet<int64_t>> updatedEntities;
    // `pieces` can also contain old records, so that heroes and rooms that a piece has left are updated, too.
    for (const Ref<UserEquipmentInstance>& piece : pieces) {
        if (!piece || !piece->attachedEntityType || !piece->attachedEntityId)
            continue;
        const bool isFirstPieceOfEntity = updatedEntities[*piece->attachedEntityType].Add(*piece->attachedEntityId);
        if (isFirstPieceOfEntity)
            WriteAttributesOf(*piece->attachedEntityType, *piece->attachedEntityId);
    }
}

// Writes the attributes of the furniture that a hero or room uses. Other entities have no furniture.
void EquipmentAttributeDriver::WriteAttributesOf(EntityType entityType, int64_t entityId) {
    const EquipmentStore::SlotsByWearer* slotsByWearer = observedStore->GetObservableEquipDict(entityType);
    if (!slotsByWearer)
        return;
    // Both entries are always written, even if they are empty. Otherwise, the attributes of the last piece would remain
    // in the store after this piece has left its slot.
    Dictionary<bool, AttributeValues> sums{{/*isGlobal=*/true, {}}, {/*isGlobal=*/false, {}}};
    for (const auto& [slotId, piece] : slotsByWearer->Get(entityId)) {
        for (const auto& [isGlobal, values] : UserEquipmentInstanceExtension::GetEquipmentAttributes(*piece))
            attributeStore->MergeAttributes(GetFloatifiedAttributes(values), /*target=*/sums[isGlobal]);
    }
    for (const auto& [isGlobal, values] : sums)
        attributeStore->WriteAttributesToStore(values, {*GetSourceType(entityType, isGlobal), entityId});
}

} // namespace Pellory
