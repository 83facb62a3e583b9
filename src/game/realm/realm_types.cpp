/*
 * Adds MarchDisplaySetting to the registry it is given, and nothing else.
 */
#include "game/realm/realm_types.h"

#include "engine/data/type_registry.h"
#include "game/realm/model/march_utility.h"

namespace Pellory {

void RegisterRealmTypes(TypeRegistry& registry) {
    registry.Add<MarchDisplaySetting>();
}

} // namespace Pellory
