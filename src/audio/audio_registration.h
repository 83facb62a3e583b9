/*
 * Declares the function that adds the audio types to a `TypeRegistry`.
 */
#pragma once

#include "runtime/namespaces.h"

namespace Engine {
class TypeRegistry;
}

namespace Nuvo {

void RegisterAudioTypes(TypeRegistry& registry);

} // namespace Nuvo
