#include "game/core/records/discord_setting.h"

#include "runtime/fields.h"

namespace Pellory {

void DiscordSetting::Describe(Fields<DiscordSetting>& fields) {
    fields.Add("inviteUrl", &DiscordSetting::inviteUrl);
}

} // namespace Pellory
