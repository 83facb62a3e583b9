#include "game/account/model/link_packets.h"

namespace Pellory {

void LinkSelectionPacket::Describe(Fields<LinkSelectionPacket>& fields) {
    fields.Add("link_selections", &LinkSelectionPacket::linkSelections);
}

void LinkDisplayInfoPacket::Describe(Fields<LinkDisplayInfoPacket>& fields) {
    fields.Add("user_link_info", &LinkDisplayInfoPacket::userLinkInfo)
        .Add("email_meta", &LinkDisplayInfoPacket::emailMeta);
}

} // namespace Pellory
