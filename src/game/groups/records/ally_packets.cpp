/*
 * Binds the names of serialized fields to the members of the packets about allies.
 * `AllyUpdateFailurePacket` nests an `AllyUpdatePacket` in `data`, so a refusal can carry an ally
 * in the same form as an ordinary update.
 */
#include "game/groups/records/ally_packets.h"

#include "game/groups/records/ally.h"
#include "runtime/fields.h"

namespace Pellory {

void AlliesPacket::Describe(Fields<AlliesPacket>& fields) {
    fields.Add("allies", &AlliesPacket::allies);
}

void AllyUpdatePacket::Describe(Fields<AllyUpdatePacket>& fields) {
    fields.Add("updated_ally", &AllyUpdatePacket::updatedAlly);
}

void AllyRefundInfo::Describe(Fields<AllyRefundInfo>& fields) {
    fields.Add("amount", &AllyRefundInfo::amount);
}

void AllyUpdateFailurePacket::Describe(Fields<AllyUpdateFailurePacket>& fields) {
    fields.Add("exception", &AllyUpdateFailurePacket::exception)
        .Add("code", &AllyUpdateFailurePacket::code)
        .Add("data", &AllyUpdateFailurePacket::data);
}

} // namespace Pellory
