#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// Where the players' community meets. The shipped one is "Settings/DiscordSetting".
struct DiscordSetting : Asset {
    static void Describe(Fields<DiscordSetting>& fields);

    std::string inviteUrl;
};

} // namespace Pellory
