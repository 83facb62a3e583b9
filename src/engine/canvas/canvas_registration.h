#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TypeRegistry;

/// Registers the components for rectangles, canvases, images and layout, so that data files can name them.
void RegisterCanvasTypes(TypeRegistry& registry);

} // namespace Engine
