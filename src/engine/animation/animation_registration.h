#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TypeRegistry;

/// Registers the components for animators, particles and path finding, so that data files can name them.
void RegisterAnimationTypes(TypeRegistry& registry);

} // namespace Engine
