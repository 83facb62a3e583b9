/*
 * Declares the function that registers the home's types with a registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterHomeTypes(TypeRegistry& registry);

} // namespace Pellory
