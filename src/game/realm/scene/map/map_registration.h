#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// The map and what stands on it.
void RegisterRealmMapTypes(TypeRegistry& registry);

} // namespace Pellory
