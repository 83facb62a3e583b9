#pragma once

#include "runtime/value.h"

namespace Engine {

struct TypeInfo;

/// A field's data and where it was written.
struct FieldData {
    Value value;
    std::string place;
};

using FieldSet = Dictionary<std::string, FieldData>;

struct ComponentBlueprint {
    const TypeInfo* type = nullptr;
    FieldSet fields = {};
    std::vector<std::string> ids = {};
};

/// A node with all templates, parameters and slots expanded: what is built at each instantiation.
/// Ids are unique within one blueprint.
struct Blueprint {
    std::string name;
    FieldSet fields = {};
    std::vector<std::string> ids = {};
    std::vector<ComponentBlueprint> components = {};
    std::vector<Blueprint> children = {};
};

} // namespace Engine
