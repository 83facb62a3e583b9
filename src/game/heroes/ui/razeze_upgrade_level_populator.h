#pragma once

#include "game/heroes/ui/razeze_upgrade_level_base_populator.h"

namespace Pellory {

/// The tab on which a hero's level is raised.
class RazezeUpgradeLevelPopulator final : public RazezeUpgradeLevelBasePopulator {
public:
    RazezeUpgradeLevelPopulator() : RazezeUpgradeLevelBasePopulator(0, RazezeMaxedAttributeType::Level) {}

protected:
    void RuntimeInitialize() override;
    bool UpdateData(const UserHero& hero) override;
};

} // namespace Pellory
