#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name the types of every feature and of the layers beneath. Comes before the first asset is loaded.
void RegisterGameTypes(TypeRegistry& registry);

} // namespace Pellory
