/*
 * Declares the function that adds hero types to a type registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterHeroesTypes(TypeRegistry& registry);

} // namespace Pellory
