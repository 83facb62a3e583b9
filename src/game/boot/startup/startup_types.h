#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name the components of the splash screen.
void RegisterStartupTypes(TypeRegistry& registry);

} // namespace Pellory
