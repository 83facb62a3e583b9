/*
 * Passes one registry to the foundation's registration, then to the core's.
 */
#include "game/game_types.h"

#include "foundation/foundation_types.h"
#include "game/core/core_types.h"

namespace Pellory {

void RegisterGameTypes(TypeRegistry& registry) {
    RegisterFoundationTypes(registry);
    RegisterCoreTypes(registry);
}

} // namespace Pellory
