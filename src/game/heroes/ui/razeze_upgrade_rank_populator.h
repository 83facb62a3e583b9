#pragma once

#include "foundation/localization/localized_string.h"
#include "game/heroes/ui/razeze_upgrade_level_base_populator.h"

namespace Pellory {

/// The tab on which a hero's rank is raised, and with it one talent.
class RazezeUpgradeRankPopulator final : public RazezeUpgradeLevelBasePopulator {
public:
    RazezeUpgradeRankPopulator() : RazezeUpgradeLevelBasePopulator(2, RazezeMaxedAttributeType::Talent) {}

    static void Describe(Fields<RazezeUpgradeRankPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    bool UpdateData(const UserHero& hero) override;

private:
    LocalizedString unlockInfoFormat = "razeze star level {0}";
    LocalizedString skillUpgradeSuccessMessageFormat = "{0} upgraded to level {1}";
};

} // namespace Pellory
