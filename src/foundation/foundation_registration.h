#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

/// Registers the components of this layer, so that data files can name them.
void RegisterFoundationTypes(TypeRegistry& registry);

} // namespace Nuvo
