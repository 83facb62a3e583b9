#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct Ally;

struct AlliesPacket : Object {
    std::vector<Ref<Ally>> allies;

    static void Describe(Fields<AlliesPacket>& fields);
};

/// An ally after it was hired or dropped.
struct AllyUpdatePacket : Object {
    Ref<Ally> updatedAlly;

    static void Describe(Fields<AllyUpdatePacket>& fields);
};

/// What dropping an ally would give back of the second resource.
struct AllyRefundInfo : Object {
    int64_t amount = 0;

    static void Describe(Fields<AllyRefundInfo>& fields);
};

/// Why a hire was refused.
struct AllyUpdateFailurePacket : Object {
    /// With this code, `data` carries the ally at its new price.
    static constexpr const char* ALLY_PRICE_MISMATCH = "ally_price_mismatch";
    static constexpr const char* INSUFFICIENT_RESOURCES = "insufficient_resources";

    std::string exception;
    std::string code;
    Ref<AllyUpdatePacket> data;

    static void Describe(Fields<AllyUpdateFailurePacket>& fields);
};

} // namespace Pellory
