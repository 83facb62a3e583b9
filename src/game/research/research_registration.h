#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what belongs to research.
void RegisterResearchTypes(TypeRegistry& registry);

} // namespace Pellory
