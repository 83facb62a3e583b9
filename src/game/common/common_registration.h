#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what several features share.
void RegisterCommonTypes(TypeRegistry& registry);

} // namespace Pellory
