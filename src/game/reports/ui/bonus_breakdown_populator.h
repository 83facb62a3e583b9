#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Says where the bonuses of one round came from.
class BonusBreakdownPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeSetup(const ValueList& args) override;
};

} // namespace Pellory
