#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Registers the types of the layers below the game, so that data files can name them. The game's own types register
/// themselves with a `Registration`. Call this before the first asset is loaded.
void RegisterGameTypes(TypeRegistry& registry);

} // namespace Pellory
