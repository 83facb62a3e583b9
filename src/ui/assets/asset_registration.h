#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

void RegisterAssetTypes(TypeRegistry& registry);

} // namespace Nuvo
