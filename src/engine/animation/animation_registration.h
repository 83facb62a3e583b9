#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TypeRegistry;

/// Animators, particles and walking.
void RegisterAnimationTypes(TypeRegistry& registry);

} // namespace Engine
