#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TypeRegistry;

/// Cameras, renderers, materials and picture files.
void RegisterRenderTypes(TypeRegistry& registry);

} // namespace Engine
