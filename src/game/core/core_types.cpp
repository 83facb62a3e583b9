#include "game/core/core_types.h"

#include "engine/data/type_registry.h"
#include "game/core/model/pellory_config.h"

namespace Pellory {

void RegisterCoreTypes(TypeRegistry& registry) {
    registry.Add<PelloryConfig>();
}

} // namespace Pellory
