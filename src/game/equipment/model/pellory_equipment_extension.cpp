#include "game/equipment/model/pellory_equipment_extension.h"

#include "game/equipment/model/equipment.h"

namespace Pellory {

bool PelloryEquipmentExtension::IsEquipable(const Equipment& equipment, EntityType entityType) {
    if (equipment.equipmentType == EquipmentTypes::HERO && entityType != EntityType::Hero)
        return false;
    if (equipment.equipmentType == EquipmentTypes::LAND && entityType != EntityType::Land)
        return false;
    return equipment.active && equipment.equipability->requiredEntityType.value_or(entityType) == entityType;
}

bool PelloryEquipmentExtension::IsEquipable(const Equipment& equipment, EntityType entityType,
                                            std::string_view slotId) {
    const std::optional<std::string>& requiredSlotId = equipment.equipability->requiredSlotId;
    return IsEquipable(equipment, entityType) && (!requiredSlotId || *requiredSlotId == slotId);
}

bool PelloryEquipmentExtension::IsSellable(const Equipment& equipment) {
    return equipment.sellValueCurveId && equipment.sellValueDeterminant1D;
}

bool PelloryEquipmentExtension::IsGiftable(const Equipment& equipment) {
    return equipment.properties.Get(IS_GIFTABLE_PROPERTY).AsOr(false);
}

std::string PelloryEquipmentExtension::GetUpgradeCostCurveId(const Equipment& equipment,
                                                             EquipmentProgressionType track) {
    return SelectByTrack(track, equipment.aUpgradeCostCurveId, equipment.bUpgradeCostCurveId,
                         equipment.cUpgradeCostCurveId);
}

std::optional<EquipmentProgressionType>
PelloryEquipmentExtension::GetUpgradeCostDeterminant(const Equipment& equipment, EquipmentProgressionType track) {
    return SelectByTrack(track, equipment.aUpgradeCostDeterminant, equipment.bUpgradeCostDeterminant,
                         equipment.cUpgradeCostDeterminant);
}

} // namespace Pellory
