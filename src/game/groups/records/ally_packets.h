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

/// An ally whose record has changed, for example because it was hired or dropped.
struct AllyUpdatePacket : Object {
    Ref<Ally> updatedAlly;

    static void Describe(Fields<AllyUpdatePacket>& fields);
};

/// The amount of `AllyService::ALLY_RESOURCE_TYPE` that the player would get back for dropping an ally.
struct AllyRefundInfo : Object {
    int64_t amount = 0;

    static void Describe(Fields<AllyRefundInfo>& fields);
};

/// The reason why the server has refused to let the player hire an ally.
struct AllyUpdateFailurePacket : Object {
    /// This value of `code` means that the ally's price has changed. `data` then contains the ally with the new price.
    static constexpr const char* ALLY_PRICE_MISMATCH = "ally_price_mismatch";
    static constexpr const char* INSUFFICIENT_RESOURCES = "insufficient_resources";

    std::string exception;
    std::string code;
    Ref<AllyUpdatePacket> data;

    static void Describe(Fields<AllyUpdateFailurePacket>& fields);
};

} // namespace Pellory
