/*
 * Declares the function that adds the navigation components to a type registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

void RegisterNavigationTypes(TypeRegistry& registry);

} // namespace Nuvo
