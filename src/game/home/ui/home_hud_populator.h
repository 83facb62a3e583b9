#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// The number of the floor in view, and the buttons that lead up and down.
class HomeHudPopulator final : public ViewWidgetPopulator {
protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void Refresh();
};

} // namespace Pellory
