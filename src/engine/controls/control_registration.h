#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TypeRegistry;

/// Registers the controls, and other components that receive pointer events or can be hit by a pointer.
void RegisterControlTypes(TypeRegistry& registry);

} // namespace Engine
