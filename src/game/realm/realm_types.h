/*
 * Declares the function that adds realm types to a registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterRealmTypes(TypeRegistry& registry);

} // namespace Pellory
