/*
 * Declares the function that adds the interface's reward types to a registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterRewardTypes(TypeRegistry& registry);

} // namespace Pellory
