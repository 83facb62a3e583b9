#pragma once

#include "app/stores/base_records.h"
#include "game/core/records/login_packet.h"
#include "runtime/enum_names.h"

namespace Pellory {

/// A kind of identity. The server has others between these, which are kept as their numbers.
NAMED_ENUM(Channel, SYSTEM = -1, NUVO_ID = 20, APPLE_ID = 39);

/// The players that the server offers for an identity.
struct LinkSelectionPacket : Object {
    /// By game id.
    Dictionary<int, std::vector<Ref<GameUser>>> linkSelections;

    static void Describe(Fields<LinkSelectionPacket>& fields);
};

struct LinkDisplayInfoPacket : Object {
    /// The name of the account that is linked on each channel.
    Dictionary<Channel, std::string> userLinkInfo;
    Ref<EmailMeta> emailMeta;

    static void Describe(Fields<LinkDisplayInfoPacket>& fields);
};

} // namespace Pellory
