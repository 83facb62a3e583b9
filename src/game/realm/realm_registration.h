#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what belongs to the realm.
void RegisterRealmTypes(TypeRegistry& registry);

} // namespace Pellory
