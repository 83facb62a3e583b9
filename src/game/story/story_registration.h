#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

/// Lets data name what belongs to quests, conversations and the tutorial.
void RegisterStoryTypes(TypeRegistry& registry);

} // namespace Pellory
