#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// Lists for how long an attack keeps the player from raising a shield, by the target's level.
class ShieldPreventionDetailPopulator : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override { widgetData["level_list"] = ValueList(); }
    void StartRuntimePopulating() override;
};

} // namespace Pellory
