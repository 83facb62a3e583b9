#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name the parts of a player's profile.
void RegisterProfileTypes(TypeRegistry& registry);

} // namespace Pellory
