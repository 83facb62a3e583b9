#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what belongs to accounts.
void RegisterAccountTypes(TypeRegistry& registry);

} // namespace Pellory
