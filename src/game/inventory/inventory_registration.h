#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what belongs to items and resources.
void RegisterInventoryTypes(TypeRegistry& registry);

} // namespace Pellory
