/*
 * Resolves type names through the registry and keeps each answer.
 */
#include "game/core/util/type_binder.h"

#include "engine/data/type_registry.h"

namespace Pellory {

const TypeInfo* TypeBinder::BindToType(std::string_view /*moduleName*/, const std::string& typeName) {
    // Register a type before its name is first requested: a remembered null is never looked up
    // again.
    if (!typesByName.Contains(typeName))
        typesByName.Add(typeName, TypeRegistry::Instance().Find(typeName));
    return typesByName.At(typeName);
}

} // namespace Pellory
