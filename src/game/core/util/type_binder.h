#pragma once

#include "runtime/dictionary.h"
#include "runtime/namespaces.h"

namespace Engine {
struct TypeInfo;
}

namespace Pellory {

/// Finds a registered type by its name. Stored data also names the module from which the type comes, but this name is
/// ignored. So the data may come from any build.
class TypeBinder {
public:
    /// Returns null if there is no such type. The result is remembered for each name, even if it is null.
    const TypeInfo* BindToType(std::string_view moduleName, const std::string& typeName);

private:
    Dictionary<std::string, const TypeInfo*> typesByName;
};

} // namespace Pellory
