#pragma once

#include "runtime/dictionary.h"
#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"

#include <optional>

namespace Pellory {

NAMED_ENUM(ResourceType, RES1 = 1, RES2, RES3, RES4);

/// Like `ResourceType`, but with a value for settings that name no resource.
NAMED_ENUM(NullableResourceType, Null, RES1, RES2, RES3, RES4);

/// The record of a resource in the tables.
struct ResourceInfo : SharedRecord {
    using Type = ResourceType;

    Type type{};
    std::string name;
    std::string description;
    bool isLootable = false;
    Dictionary<std::string, std::string> styleJson;

    static void Describe(Fields<ResourceInfo>& fields);
};

/// How much of one resource the player owns, and how fast it is produced.
struct UserResource : Object {
    ResourceInfo::Type resourceType{};
    double amount = 0;
    /// How much is produced per second.
    double rate = 0;
    /// The production never raises `amount` above this value. Other gains, such as gifts, can.
    std::optional<double> cap;
    /// The production stops when this much is waiting to be collected. If resources are collected automatically, it
    /// stops when the player owns this much.
    std::optional<double> productionCap;
    int64_t productionStartTime = 0;

    Ref<UserResource> DeepCopy() const { return New<UserResource>(*this); }

    static void Describe(Fields<UserResource>& fields);
};

/// Lost resources that the player can claim back.
struct RecoveryResources : Object {
    double res1 = 0;
    double res2 = 0;
    double res3 = 0;
    double res4 = 0;

    static void Describe(Fields<RecoveryResources>& fields);
};

} // namespace Pellory
