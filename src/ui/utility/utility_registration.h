/*
 * Declares the function that adds the utility types to a registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

void RegisterUtilityTypes(TypeRegistry& registry);

} // namespace Nuvo
