/*
 * Declares the function that registers the HUD's types in a registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterHudTypes(TypeRegistry& registry);

} // namespace Pellory
