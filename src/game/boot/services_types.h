/*
 * Declares one function that adds types to the registry it is given.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterServicesTypes(TypeRegistry& registry);

} // namespace Pellory
