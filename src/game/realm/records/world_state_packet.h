#pragma once

#include "game/realm/records/march_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

struct Activity;
struct March;
struct Site;

/// Changes to sites, marches and activities. The keys are the objects' keys as text. A null record means that the
/// object was deleted.
struct WorldStatePacket : Object {
    Dictionary<std::string, Ref<March>> marches;
    Dictionary<std::string, Ref<Site>> sites;
    Dictionary<std::string, Ref<Activity>> activities;
    /// The keys are the ids of the segments whose objects are all in this packet.
    Dictionary<int, Value> segments;
    /// This and the next two members can contain the last states of the objects that this packet deletes.
    Dictionary<std::string, Ref<March>> deletedMarches;
    Dictionary<std::string, Ref<Site>> deletedSites;
    Dictionary<std::string, Ref<Activity>> deletedActivities;

    static void Describe(Fields<WorldStatePacket>& fields);
};

struct WorldStatePacketWrapper : Object {
    Ref<WorldStatePacket> worldState;

    static void Describe(Fields<WorldStatePacketWrapper>& fields);
};

/// The answer to a call that sends or moves a march.
struct UserMarchPacket : Object {
    Ref<WorldStatePacket> worldState;
    MarchType requestMarchType = MarchType::ALL;
    int64_t requestMarchId = 0;

    /// Returns the march that was sent or moved, or null if the packet lacks it.
    Ref<March> RequestMarch() const;

    static void Describe(Fields<UserMarchPacket>& fields);
};

} // namespace Pellory
