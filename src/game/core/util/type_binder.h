#pragma once

#include "runtime/dictionary.h"
#include "runtime/namespaces.h"

namespace Engine {
struct TypeInfo;
}

namespace Pellory {

/// Finds the type that stored data names among the registered ones, whichever build wrote that data.
class TypeBinder {
public:
    /// Null for an unknown type. The first answer for a name stands, even that one.
    const TypeInfo* BindToType(std::string_view moduleName, const std::string& typeName);

private:
    Dictionary<std::string, const TypeInfo*> answers;
};

} // namespace Pellory
