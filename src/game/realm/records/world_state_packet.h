#pragma once

#include "game/realm/records/march_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

struct Activity;
struct March;
struct Site;

/// Changes to the realm, by the text of each object's key. A null record deletes its object.
struct WorldStatePacket : Object {
    Dictionary<std::string, Ref<March>> marches;
    Dictionary<std::string, Ref<Site>> sites;
    Dictionary<std::string, Ref<Activity>> activities;
    /// The keys are the segments that the packet covers.
    Dictionary<int, Value> segments;
    /// The last state of the objects that this packet deletes.
    Dictionary<std::string, Ref<March>> lastMarches;
    Dictionary<std::string, Ref<Site>> lastSites;
    Dictionary<std::string, Ref<Activity>> lastActivities;

    static void Describe(Fields<WorldStatePacket>& fields);
};

struct WorldStatePacketWrapper : Object {
    Ref<WorldStatePacket> worldState;

    static void Describe(Fields<WorldStatePacketWrapper>& fields);
};

/// The answer to sending or moving a march.
struct UserMarchPacket : Object {
    Ref<WorldStatePacket> worldState;
    MarchType requestMarchType = MarchType::ALL;
    int64_t requestMarchId = 0;

    /// The march that was sent or moved; null when the packet does not hold it.
    Ref<March> RequestMarch() const;

    static void Describe(Fields<UserMarchPacket>& fields);
};

} // namespace Pellory
