#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what belongs to groups, allies and gifts.
void RegisterGroupsTypes(TypeRegistry& registry);

} // namespace Pellory
