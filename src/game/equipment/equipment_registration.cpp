#include "game/equipment/equipment_registration.h"

#include "engine/data/type_registry.h"
#include "game/equipment/model/equipment_listing_config.h"
#include "game/equipment/ui/equipment_badges.h"

namespace Pellory {

void RegisterEquipmentTypes(TypeRegistry& registry) {
    registry.Add<EquipmentListingConfig>();
    registry.Add<EquippableEquipmentBadgeDataSource>().Add<UnviewedEquipmentBadgeDataSource>();
}

} // namespace Pellory
