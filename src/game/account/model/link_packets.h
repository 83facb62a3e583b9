#pragma once

#include "app/stores/base_records.h"
#include "game/core/records/login_packet.h"
#include "runtime/enum_names.h"

namespace Pellory {

/// The kind of an external account. The server can also send the numbers of kinds that aren't listed here.
NAMED_ENUM(Channel, SYSTEM = -1, NUVO_ID = 20, APPLE_ID = 39);

/// The players whom the server offers for linking with an external account.
struct LinkSelectionPacket : Object {
    /// Maps the id of a game to the players of that game who can be linked with the external account.
    Dictionary<int, std::vector<Ref<GameUser>>> linkSelections;

    static void Describe(Fields<LinkSelectionPacket>& fields);
};

struct LinkDisplayInfoPacket : Object {
    /// Maps the kind of each linked account to the account's name.
    Dictionary<Channel, std::string> userLinkInfo;
    Ref<EmailMeta> emailMeta;

    static void Describe(Fields<LinkDisplayInfoPacket>& fields);
};

} // namespace Pellory
