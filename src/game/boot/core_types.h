#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name the core's components and settings.
void RegisterCoreTypes(TypeRegistry& registry);

} // namespace Pellory
