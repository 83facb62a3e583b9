#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what belongs to heroes.
void RegisterHeroesTypes(TypeRegistry& registry);

} // namespace Pellory
