#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TypeRegistry;

/// Rectangles, canvases, images and layout.
void RegisterCanvasTypes(TypeRegistry& registry);

} // namespace Engine
