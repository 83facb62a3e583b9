#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name the components of the start-up and those that live as long as the application.
void RegisterBootTypes(TypeRegistry& registry);

} // namespace Pellory
