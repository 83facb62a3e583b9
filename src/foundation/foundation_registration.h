#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

/// Lets data name this layer's components.
void RegisterFoundationTypes(TypeRegistry& registry);

} // namespace Nuvo
