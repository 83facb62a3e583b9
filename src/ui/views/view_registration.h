/*
 * Declares the function that adds the view types to a registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

void RegisterViewTypes(TypeRegistry& registry);

} // namespace Nuvo
