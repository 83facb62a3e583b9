#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
} // namespace Engine

namespace Nuvo {

void RegisterGraphicTypes(TypeRegistry& registry);

} // namespace Nuvo
