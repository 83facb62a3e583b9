#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// Names an action that the server counts.
struct ActionRecord : SharedRecord {
    int actionId = 0;
    std::string actionName;

    static void Describe(Fields<ActionRecord>& fields);
};

/// How often a user or a group has performed an action.
struct EntityActionRecord : Object {
    struct EntityType {
        static constexpr const char* USER = "USER";
        static constexpr const char* GROUP = "GROUP";
    };

    std::string entityType;
    int entityId = 0;
    int actionId = 0;
    int64_t amount = 0;

    static void Describe(Fields<EntityActionRecord>& fields);
};

} // namespace Pellory
