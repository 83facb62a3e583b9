/*
 * Declares the function that adds the text types to a `TypeRegistry`.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {

class TypeRegistry;

void RegisterTextTypes(TypeRegistry& registry);

} // namespace Engine
