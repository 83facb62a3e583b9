#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name the screens that report what became of an outing.
void RegisterReportsTypes(TypeRegistry& registry);

} // namespace Pellory
