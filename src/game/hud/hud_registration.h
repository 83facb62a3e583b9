#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name the menus and bars that lie over every scene.
void RegisterHudTypes(TypeRegistry& registry);

} // namespace Pellory
