#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
} // namespace Engine

namespace Nuvo {

void RegisterGameControlTypes(TypeRegistry& registry);

} // namespace Nuvo
