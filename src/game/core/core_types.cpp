#include "game/core/core_types.h"

#include "engine/data/type_registry.h"
#include "game/core/internet_connection_controller.h"
#include "game/core/model/pellory_config.h"
#include "game/core/pellory_application.h"

namespace Pellory {

void RegisterCoreTypes(TypeRegistry& registry) {
    registry.Add<PelloryConfig>().Add<PelloryApplication>().Add<InternetConnectionController>();
}

} // namespace Pellory
