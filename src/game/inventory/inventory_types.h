/*
 * Declares the function that enters the inventory's types in a registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterInventoryTypes(TypeRegistry& registry);

} // namespace Pellory
