/*
 * Declares the store's type registration without needing the registry's full definition.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterStoreTypes(TypeRegistry& registry);

} // namespace Pellory
