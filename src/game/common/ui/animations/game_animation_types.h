/*
 * Declares the function that adds the game's animation components to a registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterGameAnimationTypes(TypeRegistry& registry);

} // namespace Pellory
