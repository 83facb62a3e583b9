/*
 * Maps the members of a rival, of its possible rewards and of the packet that joins a rival with a
 * world state to their names in the data.
 */
#include "game/realm/records/pve_instance.h"

#include "game/realm/records/world_state_packet.h"
#include "runtime/fields.h"

namespace Pellory {

void PveInstance::Describe(Fields<PveInstance>& fields) {
    fields.Add("pve_id", &PveInstance::pveId)
        .Add("instance_id", &PveInstance::instanceId)
        .Add("hitpoints", &PveInstance::hitpoints)
        .Add("rating", &PveInstance::rating);
}

void PveDrop::Describe(Fields<PveDrop>& fields) {
    // A drop has the fields of `Reward` in addition to the three below.
    fields.Inherit<Reward>()
        .Add("chance", &PveDrop::chance)
        .Add("variance", &PveDrop::variance)
        .Add("kill_only", &PveDrop::killOnly);
}

void SmallPvePacket::Describe(Fields<SmallPvePacket>& fields) {
    fields.Add("pve_instance", &SmallPvePacket::pveInstance).Add("world_state", &SmallPvePacket::worldState);
}

} // namespace Pellory
