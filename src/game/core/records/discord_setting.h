#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// The link to the game's community on Discord. It is in the asset "Settings/DiscordSetting".
struct DiscordSetting : Asset {
    static void Describe(Fields<DiscordSetting>& fields);

    std::string inviteUrl;
};

} // namespace Pellory
