/*
 * Declares the function that registers the shared interface types.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterCommonUiTypes(TypeRegistry& registry);

} // namespace Pellory
