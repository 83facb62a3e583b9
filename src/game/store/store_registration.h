#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what belongs to the store.
void RegisterStoreTypes(TypeRegistry& registry);

} // namespace Pellory
