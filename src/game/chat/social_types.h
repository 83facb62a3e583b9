/*
 * Lets callers register the social types without including the registry's header.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Pellory {

void RegisterSocialTypes(TypeRegistry& registry);

} // namespace Pellory
