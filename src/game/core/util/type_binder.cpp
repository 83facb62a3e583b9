#include "game/core/util/type_binder.h"

#include "engine/data/type_registry.h"

namespace Pellory {

const TypeInfo* TypeBinder::BindToType(std::string_view /*moduleName*/, const std::string& typeName) {
    if (!answers.Contains(typeName))
        answers.Add(typeName, TypeRegistry::Instance().Find(typeName));
    return answers.At(typeName);
}

} // namespace Pellory
