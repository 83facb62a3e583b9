#include "game/equipment/ui/furniture_detail_dialog_populator.h"

#include "game/equipment/model/equipment_service.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/user_equipment_instance.h"

namespace Pellory {

ValueList FurnitureDetailDialogPopulator::BuildArgs(const UserEquipmentInstance& piece) {
    const Ref<Equipment> equipment = PelloryEquipmentExtension::Find(piece.equipmentId);
    EntityType wearer = equipment->equipability->requiredEntityType.value_or(EntityType::Unknown);
    if (wearer == EntityType::Unknown)
        wearer = EquipmentService::GetEntityTypeForEquipmentType(equipment->equipmentType);
    return {wearer, EquipmentService::UNKNOWN_ENTITY_ID, equipment->equipability->requiredSlotId, piece.instanceId};
}

} // namespace Pellory
