/*
 * Declares the function that adds the sound types to a `TypeRegistry`.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TypeRegistry;

void RegisterSoundTypes(TypeRegistry& registry);

} // namespace Engine
