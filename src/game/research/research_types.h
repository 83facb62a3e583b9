/*
 * Declares the function that registers research's types with a `TypeRegistry`.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterResearchTypes(TypeRegistry& registry);

} // namespace Pellory
