#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// One group of ways to earn points. Its arguments are the player's standing and the `CompetitionActionGroupSet`.
class CompetitionActionGroupSetPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeSetup(const ValueList& args) override;
};

} // namespace Pellory
