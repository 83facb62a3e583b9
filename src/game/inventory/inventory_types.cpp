/*
 * Enters the manager of the item controllers and the resource update controller in the registry
 * that the caller passes in.
 */
#include "game/inventory/inventory_types.h"

#include "engine/data/type_registry.h"
#include "game/inventory/model/counter_unit_consumption.h"
#include "game/inventory/model/resource_update_controller.h"

namespace Pellory {

void RegisterInventoryTypes(TypeRegistry& registry) {
    registry.Add<CounterUnitConsumptionManager>().Add<ResourceUpdateController>();
}

} // namespace Pellory
