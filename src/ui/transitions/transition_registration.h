/*
 * Declares the function that adds the view transitions to a registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

void RegisterTransitionTypes(TypeRegistry& registry);

} // namespace Nuvo
