#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

/// Lets data name the components and settings of this layer and those beneath it.
void RegisterUiTypes(TypeRegistry& registry);

} // namespace Nuvo
