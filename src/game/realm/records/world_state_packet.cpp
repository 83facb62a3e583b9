#include "game/realm/records/world_state_packet.h"

#include "game/realm/records/activity.h"
#include "game/realm/records/march.h"
#include "game/realm/records/site.h"
#include "runtime/fields.h"

namespace Pellory {

void WorldStatePacket::Describe(Fields<WorldStatePacket>& fields) {
    fields.Add("marches", &WorldStatePacket::marches)
        .Add("sites", &WorldStatePacket::sites)
        .Add("activities", &WorldStatePacket::activities)
        .Add("segments", &WorldStatePacket::segments)
        // The last states of the objects that this packet deletes.
        .Add("last_marches", &WorldStatePacket::deletedMarches)
        .Add("last_sites", &WorldStatePacket::deletedSites)
        .Add("last_activities", &WorldStatePacket::deletedActivities);
}

void WorldStatePacketWrapper::Describe(Fields<WorldStatePacketWrapper>& fields) {
    fields.Add("world_state", &WorldStatePacketWrapper::worldState);
}

// Returns the march that the request has sent or moved.
Ref<March> UserMarchPacket::RequestMarch() const {
    if (!worldState)
        return nullptr;
    // The dictionary's own keys are texts from the server, so this compares the keys of the marches.
    const RealmKey requestedMarchKey(requestMarchType, requestMarchId);
    for (const auto& [key, march] : worldState->marches) {
        if (march && march->Key() == requestedMarchKey)
            return march;
    }
    return nullptr;
}

void UserMarchPacket::Describe(Fields<UserMarchPacket>& fields) {
    fields.Add("world_state", &UserMarchPacket::worldState)
        .Add("request_march_type", &UserMarchPacket::requestMarchType)
        .Add("request_march_id", &UserMarchPacket::requestMarchId);
}

} // namespace Pellory
