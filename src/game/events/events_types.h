/*
 * Declares `RegisterEventsTypes`, for which a forward declaration of `TypeRegistry` is enough.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterEventsTypes(TypeRegistry& registry);

} // namespace Pellory
