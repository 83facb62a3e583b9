#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/stores/config_store.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

/// Lists how long the player can't raise a shield after attacking somebody. This depends on how many levels the
/// attacked home is below the attacker's home.
class ShieldPreventionDetailPopulator : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override { widgetData["level_list"] = ListRef(); }
    void StartRuntimePopulating() override;
};

const LocalizedString sameLevelText("Same level or higher");
const LocalizedString lowerLevelFormat("{0}+ levels lower");
const LocalizedString higherLevelFormat("{0}+ levels higher");

/// Describes the level of an attacked home. `levelsBelowAttacker` is positive if the home is below the attacker's home,
/// and negative if it is above.
std::string LevelText(int64_t levelsBelowAttacker) {
    if (levelsBelowAttacker == 0)
        return sameLevelText;
    return Format(levelsBelowAttacker > 0 ? lowerLevelFormat : higherLevelFormat, std::abs(levelsBelowAttacker));
}

} // namespace

void ShieldPreventionDetailPopulator::StartRuntimePopulating() {
    const auto& preventionDurations = ConfigStore::Config().battleFuryDurations;
    const CellList rows;
    for (const auto& [levelsBelowAttacker, seconds] : preventionDurations) {
        rows.Add({{"level", LevelText(TryParse<int>(levelsBelowAttacker).value_or(0))},
                  {"duration", LocalizationUtility::FormatFullTimeSpan(seconds)},
                  {"is_last", rows.Count() + 1 == preventionDurations.Count()}});
    }
    widgetData["level_list"] = rows;
    SetDirty();
}

const Registration shieldPreventionDetailPopulator([](TypeRegistry& types) {
    types.Add<ShieldPreventionDetailPopulator>();
});

} // namespace Pellory
