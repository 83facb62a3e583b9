/*
 * Declares the function that adds the widget types to a type registry.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

void RegisterWidgetTypes(TypeRegistry& registry);

} // namespace Nuvo
