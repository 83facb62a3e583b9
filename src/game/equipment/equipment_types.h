/*
 * Declares the function that enters equipment types in a registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterEquipmentTypes(TypeRegistry& registry);

} // namespace Pellory
