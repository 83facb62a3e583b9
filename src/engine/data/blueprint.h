#pragma once

#include "runtime/value.h"

namespace Engine {

struct TypeInfo;

/// The value that a data file gives to a field, with the file and line where it is written.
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

/// Describes a node and everything beneath it, so that they can be built any number of times. All templates are already
/// expanded, and each id to which a field refers is unique.
struct Blueprint {
    std::string name;
    FieldSet fields = {};
    std::vector<std::string> ids = {};
    std::vector<ComponentBlueprint> components = {};
    std::vector<Blueprint> children = {};
};

} // namespace Engine
