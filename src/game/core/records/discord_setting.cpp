/*
 * Describes the setting's one field and registers its type.
 */
#include "game/core/records/discord_setting.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void DiscordSetting::Describe(Fields<DiscordSetting>& fields) {
    fields.Add("inviteUrl", &DiscordSetting::inviteUrl);
}

// Nothing uses this constant by name; constructing it is what matters.
const Registration discordSetting([](TypeRegistry& types) { types.Add<DiscordSetting>(); });

} // namespace Pellory
