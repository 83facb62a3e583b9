/*
 * Declares the function that adds the timer classes to a `TypeRegistry`.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterTimerTypes(TypeRegistry& registry);

} // namespace Pellory
