/*
 * Declares the registration of the camera types, with `TypeRegistry` only forward-declared.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

void RegisterCameraTypes(TypeRegistry& registry);

} // namespace Nuvo
