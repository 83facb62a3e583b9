#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TypeRegistry;

/// Registers cameras, renderers, materials, sprite atlases and the file types of pictures, so that data files can use
/// them.
void RegisterRenderTypes(TypeRegistry& registry);

} // namespace Engine
