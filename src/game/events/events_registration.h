#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what belongs to events and errands.
void RegisterEventsTypes(TypeRegistry& registry);

} // namespace Pellory
