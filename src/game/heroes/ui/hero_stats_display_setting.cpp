/*
 * Looks up the icon address of a stat by name and registers the fields through which the settings
 * are loaded.
 */
#include "game/heroes/ui/hero_stats_display_setting.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

std::optional<std::string> HeroStatsDisplaySetting::GetStatIconAddress(std::string_view statName) const {
    // The result is a copy of the address. A known stat with an empty address still gives a value,
    // unlike an unknown stat.
    const DisplaySetting* setting = GetStatDisplaySetting(statName);
    return setting ? std::optional(setting->iconAddress) : std::nullopt;
}

void HeroStatsDisplaySetting::Describe(Fields<HeroStatsDisplaySetting>& fields) {
    fields.Add("statDisplaySettings", &HeroStatsDisplaySetting::statDisplaySettings);
}

void HeroStatsDisplaySetting::DisplaySetting::Describe(Fields<DisplaySetting>& fields) {
    fields.Add("iconAddress", &DisplaySetting::iconAddress);
}

const Registration heroStatsDisplaySetting([](TypeRegistry& types) { types.Add<HeroStatsDisplaySetting>(); });

} // namespace Pellory
