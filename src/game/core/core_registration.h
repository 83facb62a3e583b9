#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name the settings and components that everything rests on.
void RegisterCoreTypes(TypeRegistry& registry);

} // namespace Pellory
