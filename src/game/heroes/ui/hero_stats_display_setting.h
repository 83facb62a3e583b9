#pragma once

#include "engine/assets/asset.h"
#include "runtime/dictionary.h"
#include "runtime/fields.h"

namespace Pellory {

/// Settings for how screens show the heroes' stats. They come from `data/settings/heroes/stats.xml`.
class HeroStatsDisplaySetting : public Asset {
public:
    struct DisplaySetting {
        std::string iconAddress;

        static void Describe(Fields<DisplaySetting>& fields);
    };

    /// Null for an unknown stat.
    const DisplaySetting* GetStatDisplaySetting(std::string_view statName) const {
        return statDisplaySettings.Find(statName);
    }
    std::optional<std::string> GetStatIconAddress(std::string_view statName) const;

    static void Describe(Fields<HeroStatsDisplaySetting>& fields);

private:
    Dictionary<std::string, DisplaySetting> statDisplaySettings;
};

} // namespace Pellory
