#pragma once

#include "game/heroes/ui/razeze_upgrade_level_base_populator.h"

namespace Pellory {

/// The tab on which a hero's tier is raised.
class RazezeUpgradeTierPopulator final : public RazezeUpgradeLevelBasePopulator {
public:
    RazezeUpgradeTierPopulator() : RazezeUpgradeLevelBasePopulator(1, RazezeMaxedAttributeType::Star) {}

    static void Describe(Fields<RazezeUpgradeTierPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    bool UpdateData(const UserHero& hero) override;

private:
    ViewLayerPair tierUpInfoViewLayerPair;
};

} // namespace Pellory
