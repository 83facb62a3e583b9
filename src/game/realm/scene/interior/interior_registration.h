/*
 * Lets callers register the interior types with only a forward-declared registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterInteriorTypes(TypeRegistry& registry);

} // namespace Pellory
