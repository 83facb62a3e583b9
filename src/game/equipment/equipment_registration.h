#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what belongs to equipment.
void RegisterEquipmentTypes(TypeRegistry& registry);

} // namespace Pellory
