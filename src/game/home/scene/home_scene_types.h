/*
 * Declares the function that registers the home scene's types.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterHomeSceneTypes(TypeRegistry& registry);

} // namespace Pellory
