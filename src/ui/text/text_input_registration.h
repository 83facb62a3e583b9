/*
 * Declares the function that adds the text components to a registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

void RegisterTextInputTypes(TypeRegistry& registry);

} // namespace Nuvo
