#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name the home's scene and its interface.
void RegisterHomeTypes(TypeRegistry& registry);

} // namespace Pellory
