#include "game/account/model/link_packets.h"

namespace Pellory {
namespace {

/// Reads the external accounts that are linked to the player. The server gives the kind of each account as a name or a
/// number. An account is left out if this client doesn't know the name. All numbers are accepted.
struct KnownChannels {
    using Links = Dictionary<Channel, std::string>;

    static void Read(const Value& data, Links& target, ReadContext& context) {
        for (const auto& [key, account] : data.AsOrDefault<DictionaryRef>()) {
            if (TryParse<int32_t>(key) || TryParseEnum<Channel>(key))
                target.Set(FromValue<Channel>(key, context), FromValue<std::string>(account, context));
        }
    }

    static Value Write(const Links& source, WriteContext& context) { return Codec<Links>::Write(source, context); }
};

} // namespace

void LinkSelectionPacket::Describe(Fields<LinkSelectionPacket>& fields) {
    fields.Add("link_selections", &LinkSelectionPacket::linkSelections);
}

void LinkDisplayInfoPacket::Describe(Fields<LinkDisplayInfoPacket>& fields) {
    fields.Add<KnownChannels>("user_link_info", &LinkDisplayInfoPacket::userLinkInfo)
        .Add("email_meta", &LinkDisplayInfoPacket::emailMeta);
}

} // namespace Pellory
