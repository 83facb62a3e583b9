#pragma once

#include "runtime/dictionary.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

NAMED_ENUM(ResourceType, RES1 = 1, RES2, RES3, RES4);

/// For settings that may name no resource.
NAMED_ENUM(NullableResourceType, Null, RES1, RES2, RES3, RES4);

/// The catalogue record of a resource.
struct ResourceInfo : SharedRecord {
    using Type = ResourceType;

    Type type{};
    std::string name;
    std::string description;
    bool isLootable = false;
    Dictionary<std::string, std::string> styleJson;

    static void Describe(Fields<ResourceInfo>& fields);
};

/// How much of one resource the player holds, and how it grows.
struct UserResource : Object {
    ResourceInfo::Type resourceType{};
    double amount = 0;
    /// Per second.
    double rate = 0;
    /// The most that can be held.
    std::optional<double> cap;
    /// Production stops here until it is collected.
    std::optional<double> productionCap;
    int64_t productionStartTime = 0;

    Ref<UserResource> DeepCopy() const { return New<UserResource>(*this); }

    static void Describe(Fields<UserResource>& fields);
};

/// Resources that the player can claim back.
struct RecoveryResources : Object {
    double res1 = 0;
    double res2 = 0;
    double res3 = 0;
    double res4 = 0;

    static void Describe(Fields<RecoveryResources>& fields);
};

} // namespace Pellory
