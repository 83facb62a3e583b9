#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TypeRegistry;

/// The controls, and whatever else pointers can reach.
void RegisterControlTypes(TypeRegistry& registry);

} // namespace Engine
