#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

/// Registers the components and settings of the folders `ui`, `audio` and `foundation`, so that XML files can use them
/// by name.
void RegisterUiTypes(TypeRegistry& registry);

} // namespace Nuvo
